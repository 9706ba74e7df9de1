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
import { MultiAccountWalletService } from '@/services/accounts/MultiAccountWalletService';
import { registerNavigationCallbacks } from '@/services/authorisation/navigationCallbacks';
import { SIGN_METHOD } from '@/services/walletconnect/config';
import {
  ForbiddenRequest,
  readSignRequest,
  toAnswer,
} from '@/services/walletconnect/requests/signRequest';
import { WalletConnectService } from '@/services/walletconnect/WalletConnectService';
import { declineRequest, refuseRequest, sendSignatures } from './answers';

/**
 * Checks the screen's request against its connection, and puts the signing screen or a refusal in its place.
 * False for a request that can only be rejected. What follows an answer is the business of `app/dApps`.
 */
export function useForwardToSigning(): boolean {
  const navigation = useNavigation<NavigationProp<RouteParamList>>();
  const { key, params } = useRoute<RouteProp<RouteParamList, 'WalletConnectTransactionRequest'>>();
  const { requestEvent: request, requestKey } = params;
  const isSigning = request.params?.request?.method === SIGN_METHOD;
  const [isReadable, setIsReadable] = useState(true);

  useEffect(() => {
    const service = WalletConnectService.getInstance();
    const isOpen = () => navigation.getState().routes.some((route) => route.key === key);
    // By its key: another screen may lie above this one by now
    const replace = <Name extends keyof RouteParamList>(name: Name, given: RouteParamList[Name]) =>
      navigation.dispatch({
        ...StackActions.replace(name, given),
        source: key,
        target: navigation.getState().key,
      });

    async function handOver() {
      const accounts = await MultiAccountWalletService.getAllAccounts();
      const session = service.getSessionOf(request);
      // A dApp that has left takes the request with it in a moment: no fault of the request's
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
        doNotSign: isToSign.flatMap((isSigned, place) => (isSigned ? [] : [place])),
        account,
        chainId,
        title: 'WalletConnect Request',
        subtitle: session.peerMetadata.name,
        callbackId,
        requestKey,
      });
    }

    if (!isSigning) return;
    handOver().catch((error) => {
      if (error instanceof ForbiddenRequest) {
        replace('WalletConnectError', { error: error.message }); // first: a refused request's screen closes
        return void refuseRequest(request, error.message);
      }
      console.error('Failed to load transaction request:', error);
      setIsReadable(false);
      showDialog('Error', 'Failed to parse transaction request');
    });
  }, [navigation, key, request, requestKey, isSigning]);

  return isSigning && isReadable;
}
