import { showDialogOverLock } from '@/platform/dialogs/dialogs';
import { reloadApp } from '@/platform/runtime/reloadApp';

/** Asks twice, then deletes the wallet and restarts the app. The app stays locked until then. */
export function confirmReset(): void {
  showDialogOverLock(
    'Reset Application',
    'This will permanently delete all wallet data, accounts, and settings. This action cannot be undone.\n\nAre you sure you want to continue?',
    [
      { text: 'Cancel', style: 'cancel' },
      { text: 'Reset', style: 'destructive', onPress: confirmAgain },
    ],
  );
}

function confirmAgain(): void {
  showDialogOverLock(
    'Final Confirmation',
    'This is your last chance. All wallet data will be permanently deleted.',
    [
      { text: 'Cancel', style: 'cancel' },
      { text: 'Delete Everything', style: 'destructive', onPress: reset },
    ],
  );
}

async function reset(): Promise<void> {
  try {
    const { resetWallet } = await import('@/services/reset/resetWallet');
    await resetWallet();
  } catch (error) {
    console.error('Failed to reset application:', error);
    showDialogOverLock('Error', 'Failed to reset application. Please try again.');
    return;
  }
  showDialogOverLock(
    'Reset Complete',
    'All application data has been cleared. You can now set up a new wallet.',
    [{ text: 'OK', onPress: restartApp }],
    { cancelable: false },
  );
}

/** Clears the data again: the old screens are still mounted, and may have stored something since. */
async function restartApp(): Promise<void> {
  const { deleteAppData } = await import('@/services/reset/resetWallet');
  await deleteAppData().catch((error) => console.error('Failed to clear app data:', error));
  await reloadApp();
}
