import { showDialog } from '@/platform/dialogs/dialogs';
import { isDamageUnreported, markDamageReported } from '@/services/accounts/record/damagedWallet';

/** Tells the user that a damaged wallet record was replaced. Shown at each start until the user has read it. */
export async function showDamagedWalletNotice(): Promise<void> {
  if (!(await isDamageUnreported())) return;
  const markRead = () =>
    markDamageReported().catch((error) => console.warn('Failed to note a read notice:', error));
  showDialog(
    'Account List Damaged',
    'The stored list of your accounts was damaged. Accounts whose key is on this phone have been recovered.\n\nLedger, watch and signer accounts have to be added again, or restored from a backup. Their funds are not affected.',
    [{ text: 'OK', onPress: markRead }],
    { cancelable: false },
  );
}
