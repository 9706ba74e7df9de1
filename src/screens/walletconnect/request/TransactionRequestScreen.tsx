/*
 * Shows a spinner while useForwardToSigning reads a request and swaps this screen for the signing
 * screen. If the hook returns false, the screen shows what is known of the request, with a button
 * to reject it and a disabled one to sign. The rejection goes through declineRequest, and nothing
 * here closes the screen afterwards.
 */
import { type RouteProp, useRoute } from '@react-navigation/native';
import { ActivityIndicator } from 'react-native';

import { SignerCard } from '@/components/signing/review/SignerCard';
import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { Note } from '@/components/ui/content/Note';
import { DetailCard, DetailRow } from '@/components/ui/rows/DetailRow';
import type { RouteParamList } from '@/navigation/routes';
import { DAppPage } from '@/screens/walletconnect/DAppPage';
import {
  getNetworkCurrencyByChainId,
  getNetworkNameByChainId,
} from '@/services/walletconnect/chains';
import { useThemeColors } from '@/theme/useTheme';
import { methodName } from '@/screens/walletconnect/methodName';
import { declineRequest } from './responses';
import { useForwardToSigning } from './useForwardToSigning';

/** Forwards a request to the signing screen. Stays open only for unsupported requests, which can only be rejected. */
export function TransactionRequestScreen() {
  const { params } = useRoute<RouteProp<RouteParamList, 'WalletConnectTransactionRequest'>>();
  const { requestEvent } = params;
  const { primary } = useThemeColors();
  // Must stay above the early return, since hooks have to run in the same order on each render. It
  // starts as true for a sign request and turns false if reading fails for a reason other than a
  // forbidden request. For other methods it is false from the first render.
  const isForwarding = useForwardToSigning();

  if (isForwarding) {
    return (
      <DAppPage title="WalletConnect Request" showBackButton={false}>
        <ActivityIndicator accessibilityLabel="Loading" color={primary} />
      </DAppPage>
    );
  }
  // The params may be missing in a malformed request. The fallback leaves both values undefined
  // instead of throwing, so the user can still reject it.
  const { request, chainId } = requestEvent.params ?? {};
  // Called without a message, as the user declines and no error has to be explained to the dApp.
  const reject = () => void declineRequest(requestEvent);
  // The sign button stays visible but disabled, with an empty handler, so no path leads from here
  // to a signature.
  const buttons = [
    <GlassButton
      key="reject"
      variant="secondary"
      size="lg"
      label="Reject"
      onPress={reject}
      fullWidth
    />,
    <GlassButton key="sign" size="lg" label="Sign" disabled onPress={() => {}} fullWidth />,
  ];
  // String() turns a missing method into the text "undefined", so methodName gets a string in any
  // case. The dApp chooses the method's name, hence the limit of two lines.
  return (
    <DAppPage title="Sign Transaction" showBackButton={false} buttons={buttons}>
      <DetailCard title="Transaction Request">
        <DetailRow
          label="Method"
          value={methodName(String(request?.method)).toUpperCase()}
          numberOfLines={2}
        />
      </DetailCard>
      <DetailCard title="Network">
        <DetailRow
          label={getNetworkNameByChainId(chainId)}
          value={`Currency: ${getNetworkCurrencyByChainId(chainId)}`}
        />
      </DetailCard>
      <SignerCard />
      <Note icon="warning" color="warning">
        Carefully review all transaction details before signing. This action cannot be undone.
      </Note>
      <Note icon="information-circle" color="primary">
        This request holds no transactions that the wallet can read, so it can only be rejected.
      </Note>
    </DAppPage>
  );
}
