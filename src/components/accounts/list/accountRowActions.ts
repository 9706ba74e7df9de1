import { describeDeletion } from '@/components/accounts/describeDeletion';
import { showDialog } from '@/platform/dialogs/dialogs';
import type { AccountRecord } from '@/services/model/types';
import { nameWithAddress } from '@/services/network/names/accountName';
import { useWalletStore } from '@/stores/walletStore';
import { unlessStorageFull } from '@/utils/errors/StorageFull';

/** Returns whether the account is active now. If that fails, the user is told. `onStored` is that of the store. */
export async function activateAccount(
  accountId: string,
  onStored: () => Promise<void>,
): Promise<boolean> {
  try {
    await useWalletStore.getState().setActiveAccount(accountId, onStored);
    return true;
  } catch (error) {
    console.error('Failed to switch account:', error);
    showDialog('Error', unlessStorageFull(error, 'Failed to switch account'));
    return false;
  }
}

export async function confirmDeletion(
  account: AccountRecord,
  onConfirm: () => void,
): Promise<void> {
  const loss = await describeDeletion(account);
  const question = `Are you sure you want to delete "${nameWithAddress(account)}"?`;
  showDialog('Delete Account', question + loss, [
    { text: 'Cancel', style: 'cancel' },
    { text: 'Delete', style: 'destructive', onPress: onConfirm },
  ]);
}

export async function deleteAccount(accountId: string): Promise<void> {
  try {
    await useWalletStore.getState().deleteAccount(accountId);
    showDialog('Success', 'Account deleted successfully');
  } catch (error) {
    console.error('Failed to delete account:', error);
    showDialog('Error', unlessStorageFull(error, 'Failed to delete account'));
  }
}
