import { showDialog } from '@/platform/dialogs/dialogs';

export function confirmBackup(onConfirmed: () => void): void {
  showDialog(
    'Backup Confirmation',
    'Have you safely written down your recovery phrase? You will need it to recover your wallet if you lose access to this device.',
    [
      { text: 'Not Yet', style: 'cancel' },
      { text: "Yes, I've Saved It", onPress: onConfirmed },
    ],
  );
}
