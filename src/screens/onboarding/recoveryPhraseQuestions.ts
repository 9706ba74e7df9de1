import { showDialog } from '../../platform/dialogs';

export function askIfBackedUp(onYes: () => void): void {
  showDialog(
    'Backup Confirmation',
    'Have you safely written down your recovery phrase? You will need it to recover your wallet if you lose access to this device.',
    [
      { text: 'Not Yet', style: 'cancel' },
      { text: "Yes, I've Saved It", onPress: onYes },
    ],
  );
}

export function askBeforeLosingPhrase(onGoBack: () => void): void {
  showDialog('Warning', 'If you go back now, you will lose this recovery phrase. Are you sure?', [
    { text: 'Cancel', style: 'cancel' },
    { text: 'Go Back', style: 'destructive', onPress: onGoBack },
  ]);
}
