import { showDialog } from '@/platform/dialogs/dialogs';

/** `opened` is what the phrase brings back. */
export function confirmBackup(
  opened: 'your wallet' | 'this account',
  onConfirmed: () => void,
): void {
  showDialog(
    'Backup Confirmation',
    `Have you safely written down your recovery phrase? You will need it to recover ${opened} if you lose access to this device.\n\nCompare your paper with this page.`,
    [
      { text: 'Not Yet', style: 'cancel' },
      { text: "Yes, I've Saved It", onPress: onConfirmed },
    ],
  );
}
