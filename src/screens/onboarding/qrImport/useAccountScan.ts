import { type NavigationProp, useNavigation } from '@react-navigation/native';
import { useEffect, useRef, useState } from 'react';

import { useCloseScreen } from '@/components/shell/useCloseScreen';
import type { RouteParamList } from '@/navigation/routes';
import { showDialog } from '@/platform/dialogs/dialogs';
import { AccountQRParser } from '@/services/accountImport/AccountQRParser';
import { clearAllAccountSecrets } from '@/services/accountImport/accountSecrets';
import { readKnownAccounts } from '@/services/accountImport/scannedAccounts';
import { settings } from '@/services/preferences/settings';
import { explainSignerCode } from '@/services/signer/protocol';

/** Reads the accounts of one scanned code and opens their preview, or tells the user why there are none. */
export function useAccountScan() {
  const navigation = useNavigation<NavigationProp<RouteParamList>>();
  const [state, setState] = useState<'scanning' | 'processing' | 'paused'>('scanning');
  // A ref, because the camera may report the same code again before the next render
  const hasCode = useRef(false);
  useEffect(() => clearAllAccountSecrets, []);

  const close = useCloseScreen();
  const resume = () => {
    hasCode.current = false;
    setState('scanning');
  };
  const offerRetry = (title: string, message: string) =>
    showDialog(title, message, [
      { text: 'Cancel', style: 'cancel', onPress: close },
      { text: 'Try Again', onPress: resume },
    ]);
  const referToMainScanner = (title: string, kind: string, use: string) =>
    showDialog(
      `${title} QR Code`,
      `This appears to be a ${kind} QR code. Use the main QR scanner for ${use}.`,
      [{ text: 'OK', onPress: close }],
    );

  async function openPreview(text: string): Promise<void> {
    clearAllAccountSecrets();
    const known = await readKnownAccounts();
    // The screen was closed in the meantime, so nothing would wipe the code's secrets any more
    if (!navigation.isFocused()) return;
    const { isAccountData, accounts, errorMessage } = AccountQRParser.parseQRContent(text, known);
    if (accounts.length > 0) {
      navigation.navigate('AccountImportPreview', { accounts, source: 'qr' });
    } else if (isAccountData) {
      offerRetry('No Valid Accounts', 'No valid accounts were found in the QR code.');
    } else if (AccountQRParser.isPaymentQR(text)) {
      referToMainScanner('Payment', 'payment', 'payments');
    } else if (AccountQRParser.isWalletConnectQR(text)) {
      referToMainScanner('WalletConnect', 'WalletConnect', 'dApp connections');
    } else {
      // Not from the store, which a new signer phone hasn't loaded yet
      const isSigner = (await settings.appMode.load()) === 'signer';
      const signerAdvice = explainSignerCode(text, isSigner);
      const hasNoSettings = !isSigner && navigation.getState().routes[0]?.name === 'Onboarding';
      offerRetry(
        'Invalid QR Code',
        signerAdvice && hasNoSettings
          ? `${signerAdvice}\n\nTo get there, tap "Continue without account" on the first screen.`
          : (signerAdvice ?? errorMessage ?? 'This QR code does not contain valid account data.'),
      );
    }
  }

  async function scan(text: string): Promise<void> {
    if (hasCode.current) return;
    hasCode.current = true;
    setState('processing');
    try {
      await openPreview(text);
    } catch (error) {
      console.error('QR Account Import error:', error);
      offerRetry('Scan Error', 'Failed to process the QR code. Please try again.');
    }
    setState('paused');
  }

  return { state, scan, close };
}
