import { useFocusEffect } from '@react-navigation/native';
import { useCallback, useRef, useState } from 'react';

import { showDialog } from '@/platform/dialogs/dialogs';
import { getFromClipboard } from '@/platform/sharing/copyToClipboard';
import { isArc0090Uri } from '@/services/deeplink/arc0090/parser';
import { DeepLinkService } from '@/services/deeplink/DeepLinkService';
import { isWalletConnectUri } from '@/services/walletconnect/uri';
import { isLocked } from '@/stores/auth/lockState';
import { isValidAddress } from '@/utils/codecs/address';
import { stripUnsafeCharacters } from '@/utils/sanitizeText';
import { isArc0300AccountImportUri } from '@/utils/uris/arc0300';

export interface QRScannerProps {
  onClose: () => void;
  /** An address was read. Whatever else is accepted opens its own screen. */
  onSuccess: (address: string) => void;
}

/** Time to move the camera, or a code that was turned away would bring its dialog back at once. */
const REST_TIME = 2_000;

/** Takes one text at a time, from the camera or the clipboard, to where it belongs. */
export function useScanRouting({ onClose, onSuccess }: QRScannerProps) {
  const [isProcessing, setIsProcessing] = useState(false);
  // The camera reports faster than the screen is drawn
  const isTaken = useRef(false);
  const last = useRef({ code: '', restsUntil: 0 });

  const resume = useCallback(() => {
    isTaken.current = false;
    last.current.restsUntil = performance.now() + REST_TIME;
    setIsProcessing(false);
  }, []);
  useFocusEffect(resume);

  function take(): boolean {
    // Beneath the lock the camera goes on seeing
    if (isTaken.current || isLocked()) return false;
    isTaken.current = true;
    setIsProcessing(true);
    return true;
  }

  const tell = (title: string, message: string) =>
    showDialog(title, message, [{ text: 'OK', onPress: resume }]);
  const turnAway = (title: string, message: string) =>
    showDialog(title, message, [
      { text: 'Cancel', style: 'cancel', onPress: onClose },
      { text: 'Try Again', onPress: resume },
    ]);

  async function route(text: string): Promise<void> {
    if (!text)
      return turnAway('QR Code Error', 'QR code data is empty. Please try scanning again.');
    // First of all: it holds keys, and may have a scheme of ARC-0090
    if (isArc0300AccountImportUri(text)) {
      return tell(
        'Account Import QR Code',
        'This is an account import QR code. Please use the Account Import feature from Settings → Import Account → QR Code to import accounts.',
      );
    }
    if (isWalletConnectUri(text) || isArc0090Uri(text)) {
      if (!(await DeepLinkService.getInstance().testDeepLink(text))) resume();
      return;
    }
    const address = stripUnsafeCharacters(text).trim().toUpperCase();
    if (isValidAddress(address)) return onSuccess(address);
    if (/^https?:\/\//.test(text)) {
      return turnAway(
        'URL Detected',
        'This appears to be a web URL. This QR scanner is designed for WalletConnect and Zun URIs.',
      );
    }
    turnAway(
      'QR Code Error',
      'Unsupported QR code format. Please scan a WalletConnect or payment QR code.',
    );
  }

  return {
    isProcessing,

    scan(data: unknown): void {
      const code = typeof data === 'string' ? data.trim() : '';
      const isResting = code === last.current.code && performance.now() < last.current.restsUntil;
      if (isResting || !take()) return;
      last.current.code = code;
      void route(code);
    },

    async paste(): Promise<void> {
      if (!take()) return;
      const text = (await getFromClipboard()).trim();
      if (text) return route(text);
      tell(
        'Clipboard Empty',
        'No text found in clipboard. Please copy a WalletConnect URI, payment request, or address and try again.',
      );
    },
  };
}
