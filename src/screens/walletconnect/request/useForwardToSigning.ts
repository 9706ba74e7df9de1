import {
  type NavigationProp,
  type RouteProp,
  StackActions,
  useNavigation,
  useRoute,
} from '@react-navigation/native';
import { useEffect, useState } from 'react';

import type { RouteParamList } from '@/navigation/routes';
import { showDialog } from '@/platform/dialogs/dialogs';
import { ignoreTouchesUntilRead } from '@/platform/input/ignoreFirstTouches';
import { MultiAccountWalletService } from '@/services/accounts/MultiAccountWalletService';
import { registerNavigationCallbacks } from '@/services/authorisation/navigationCallbacks';
import { SIGN_METHOD } from '@/services/walletconnect/config';
import {
  ForbiddenRequestError,
  readSignRequest,
  toAnswer,
} from '@/services/walletconnect/requests/signRequest';
import { WalletConnectService } from '@/services/walletconnect/WalletConnectService';
import { declineRequest, rejectRequest, sendSignatures } from './responses';

/**
 * Validates the request, and replaces this screen with the signing screen or, if the request is forbidden, with an
 * error. Returns false if the request can only be rejected. After a response, `app/dApps` closes the screen.
 */
export function useForwardToSigning(): boolean {
  const navigation = useNavigation<NavigationProp<RouteParamList>>();
  const { key, params } = useRoute<RouteProp<RouteParamList, 'WalletConnectTransactionRequest'>>();
  const { requestEvent: request, requestKey } = params;
  const isSignRequest = request.params?.request?.method === SIGN_METHOD;
  const [isReadable, setIsReadable] = useState(true);

  useEffect(() => {
    const service = WalletConnectService.getInstance();
    const isOpen = () => navigation.getState().routes.some((route) => route.key === key);
    // Replaces this screen by its key, because another one may have opened above it
    const replace = <Name extends keyof RouteParamList>(
      name: Name,
      newParams: RouteParamList[Name],
    ) => {
      ignoreTouchesUntilRead(); // a touch may have reached this screen while the request was read
      navigation.dispatch({
        ...StackActions.replace(name, newParams),
        source: key,
        target: navigation.getState().key,
      });
    };

    async function forward() {
      const accounts = await MultiAccountWalletService.getAllAccounts();
      const session = service.getSessionOf(request);
      // Without a session, the dApp has disconnected, and `app/dApps` is about to close this screen
      if (!isOpen() || !session) return;
      const checked = readSignRequest(request, session, accounts);
      const { transactions, isToSign, account, chainId } = checked;
      const callbackId = registerNavigationCallbacks({
        onReject: () => declineRequest(request),
        async onSuccess({ signedTransactions }) {
          try {
            await sendSignatures(request, toAnswer(checked, signedTransactions));
          } catch (failure) {
            console.error('Failed to respond to WalletConnect:', failure);
            const error = (failure as Error)?.message || 'Failed to respond to dApp';
            navigation.navigate('WalletConnectError', { error });
          }
        },
      });
      replace('UniversalTransactionSigning', {
        transactions,
        doNotSign: isToSign.flatMap((isSigned, i) => (isSigned ? [] : [i])),
        account,
        chainId,
        title: 'WalletConnect Request',
        subtitle: `From ${session.peerMetadata.name}`,
        callbackId,
        requestKey,
      });
    }

    if (!isSignRequest) return;
    forward().catch((error) => {
      if (error instanceof ForbiddenRequestError) {
        // Before the rejection, which closes the request's screen
        replace('WalletConnectError', { error: error.message });
        return void rejectRequest(request, error.message);
      }
      console.error('Failed to load transaction request:', error);
      setIsReadable(false);
      showDialog('Error', 'Failed to parse transaction request');
    });
  }, [navigation, key, request, requestKey, isSignRequest]);

  return isSignRequest && isReadable;
}
