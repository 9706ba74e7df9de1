import { useFocusEffect } from '@react-navigation/native';
import { useCallback, useRef, useState } from 'react';

import { showDialog } from '@/platform/dialogs/dialogs';
import { getFromClipboard } from '@/platform/sharing/copyToClipboard';
import { isArc0090Uri } from '@/services/deeplink/arc0090/parser';
import { DeepLinkService } from '@/services/deeplink/DeepLinkService';
import type { ScanningForm } from '@/services/deeplink/types';
import { explainSignerCode } from '@/services/signer/protocol';
import { isWalletConnectUri } from '@/services/walletconnect/uri';
import { isLocked } from '@/stores/auth/lockState';
import { isValidAddress } from '@/utils/codecs/address';
import { readEntered } from '@/utils/readEntered';
import { isArc0300AccountImportUri } from '@/utils/uris/arc0300';

export interface QRScannerProps {
  onClose: () => void;
  /** Called with a scanned address. Links open their own screens. */
  onSuccess: (address: string) => void;
  /** Set if a payment form has opened the scanner. */
  form?: ScanningForm;
}

/** How long the same code is ignored after its dialog was closed, so that the user can move the camera. */
const REPEAT_DELAY = 2_000;

/** Handles texts from the camera or the clipboard, one at a time. */
export function useScanRouting({ onClose, onSuccess, form }: QRScannerProps) {
  const [isProcessing, setIsProcessing] = useState(false);
  // A ref, because the camera can report several codes before the next render
  const isHandling = useRef(false);
  const last = useRef({ code: '', ignoredUntil: 0 });

  const resume = useCallback(() => {
    isHandling.current = false;
    last.current.ignoredUntil = performance.now() + REPEAT_DELAY;
    setIsProcessing(false);
  }, []);
  useFocusEffect(resume);

  function tryStart(): boolean {
    // The camera continues to scan below the lock screen
    if (isHandling.current || isLocked()) return false;
    isHandling.current = true;
    setIsProcessing(true);
    return true;
  }

  const showMessage = (title: string, message: string) =>
    showDialog(title, message, [{ text: 'OK', onPress: resume }]);
  const offerRetry = (title: string, message: string) =>
    showDialog(title, message, [
      { text: 'Cancel', style: 'cancel', onPress: onClose },
      { text: 'Try Again', onPress: resume },
    ]);

  async function route(text: string): Promise<void> {
    if (!text)
      return offerRetry('QR Code Error', 'QR code data is empty. Please try scanning again.');
    // Checked first, because it contains keys, and its scheme can be the same as that of an ARC-0090 link
    if (isArc0300AccountImportUri(text)) {
      return showMessage(
        'Account Import QR Code',
        'This is an account import QR code. To import its accounts, tap your account at the top of the home screen, then "Add" and "Import via QR Code".',
      );
    }
    if (isWalletConnectUri(text) || isArc0090Uri(text)) {
      if (!(await DeepLinkService.getInstance().testDeepLink(text, form))) resume();
      return;
    }
    const signerAdvice = explainSignerCode(text);
    if (signerAdvice) return offerRetry('Signer QR Code', signerAdvice);
    const address = readEntered(text).toUpperCase();
    if (isValidAddress(address)) return onSuccess(address);
    if (/^https?:\/\//.test(text)) {
      return offerRetry(
        'URL Detected',
        'This appears to be a web URL. This QR scanner is designed for WalletConnect and Zun URIs.',
      );
    }
    offerRetry(
      'QR Code Error',
      'Unsupported QR code format. Please scan a WalletConnect or payment QR code.',
    );
  }

  return {
    isProcessing,

    scan(data: unknown): void {
      const code = typeof data === 'string' ? data.trim() : '';
      const isRepeated =
        code === last.current.code && performance.now() < last.current.ignoredUntil;
      if (isRepeated || !tryStart()) return;
      last.current.code = code;
      void route(code);
    },

    async paste(): Promise<void> {
      if (!tryStart()) return;
      const text = (await getFromClipboard()).trim();
      if (text) return route(text);
      showMessage(
        'Clipboard Empty',
        'No text found in clipboard. Please copy a WalletConnect URI, payment request, or address and try again.',
      );
    },
  };
}
