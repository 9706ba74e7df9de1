/*
 * Turns a scanned text into either a refusal dialog or a navigation to the review screen. Each
 * scan first finds the accounts whose keys are missing, leaves them out, and lets readRequest
 * judge the text against the rest. An accepted request is put in the remote signer store and also
 * passed along as a route parameter.
 */
import { type NavigationProp, useNavigation } from '@react-navigation/native';
import { Screen } from '@/components/ui/layout/Screen';

import { AnimatedQRScanner } from '@/components/qr/AnimatedQRScanner';
import { UniversalHeader } from '@/components/shell/UniversalHeader';
import { showDialog } from '@/platform/dialogs/dialogs';
import { findMissingKeys } from '@/services/accounts/record/missingKeys';
import { useRemoteSignerStore } from '@/stores/remoteSignerStore';
import { useAccounts } from '@/stores/walletStore';
import type { RouteParamList } from '@/navigation/routes';
import { readRequest } from './readRequest';

/** Scans a wallet's signing request, and opens its review if this phone can sign it. */
export function SignRequestScannerScreen() {
  const navigation = useNavigation<NavigationProp<RouteParamList>>();
  const accounts = useAccounts();

  const handleScan = async (text: string, resumeScanning: () => void) => {
    // Read at the time of the scan and not subscribed to, so changes in this store don't render
    // the scanner again.
    const { validateRequest, setPendingRequest } = useRemoteSignerStore.getState();
    const missing = await findMissingKeys();
    // The user may have left during the wait above. Without this check a dialog or the review
    // could open on top of another screen.
    if (!navigation.isFocused()) return;
    // An account can be listed although its key is gone. With accounts 1, 2 and 3 and a missing
    // key for 2, only 1 and 3 count as able to sign.
    const usable = accounts.filter(({ id }) => !missing.some((account) => account.id === id));
    const { request, refusal } = readRequest(text, usable, validateRequest);
    if (refusal) {
      // Scanning resumes only when OK is pressed, so the same bad code doesn't raise one dialog
      // after another.
      showDialog(...refusal, [{ text: 'OK', onPress: resumeScanning }]);
      return;
    }
    setPendingRequest(request);
    navigation.navigate('RemoteSignerTransactionReview', { request });
  };

  return (
    <Screen>
      <UniversalHeader
        title="Scan Request"
        showBackButton
        onBackPress={() => navigation.goBack()}
        showAccountSelector={false}
      />
      <AnimatedQRScanner
        requestsOnMount
        instructionsText="Scan the transaction QR code from your wallet device"
        onScan={handleScan}
        onError={(message) => showDialog('Scan Error', message)}
      />
    </Screen>
  );
}
