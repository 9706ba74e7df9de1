import { type NavigationProp, useNavigation } from '@react-navigation/native';
import { useState } from 'react';

import { describeDeletion } from '@/components/accounts/describeDeletion';
import { useOneAtATime } from '@/components/hooks/useOneAtATime';
import { showDialog } from '@/platform/dialogs/dialogs';
import { hasOwnKey } from '@/services/model/ownAccount';
import { type AccountRecord, AccountType } from '@/services/model/types';
import { accountName, nameWithAddress } from '@/services/network/names/accountName';
import { AVAILABLE_NETWORKS } from '@/services/network/networks';
import { findControl } from '@/services/secure/signers';
import { useActiveAccount, useWalletStore } from '@/stores/walletStore';
import { errorMessage } from '@/utils/errors/errorMessage';
import type { RouteParamList } from '@/navigation/routes';

/** The actions for the active account, and renaming for any account. */
export function useAccountSettings() {
  const { navigate, isFocused } = useNavigation<NavigationProp<RouteParamList>>();
  const account = useActiveAccount();
  const [accountToRename, setAccountToRename] = useState<AccountRecord>();
  const [isRenaming, setIsRenaming] = useState(false);
  const [isCheckingSigner, setIsCheckingSigner] = useState(false);
  const { isBusy: isCheckingDeletion, run } = useOneAtATime();

  const rename = () => {
    if (account) setAccountToRename(account);
    else showDialog('No Active Account', 'Please select an account to rename.');
  };

  const renameById = (accountId: string) => {
    const found = useWalletStore.getState().wallet?.accounts.find(({ id }) => id === accountId);
    if (found) setAccountToRename(found);
    else showDialog('Account Not Found', 'Unable to locate the selected account.');
  };

  const confirmRename = async (name: string) => {
    if (!accountToRename) return;
    setIsRenaming(true);
    try {
      await useWalletStore.getState().updateAccountLabel(accountToRename.id, name);
      setAccountToRename(undefined);
    } catch (error) {
      showDialog('Rename Failed', errorMessage(error, 'Failed to rename the account.'));
    }
    setIsRenaming(false);
  };

  const rekey = async () => {
    if (!account) {
      showDialog('No Active Account', 'Please select an account first.');
      return;
    }
    if (account.type === AccountType.WATCH) {
      setIsCheckingSigner(true);
      const control = await findControl(account);
      setIsCheckingSigner(false);
      if (!isFocused()) return;
      // The wallet may sign for it on another network than the current one
      if (!Object.values(control).includes('signs')) {
        const isChecked = AVAILABLE_NETWORKS.every((id) => control[id]);
        if (isChecked) {
          showDialog(
            'Cannot Rekey Watch Account',
            'Watch-only accounts cannot be rekeyed. You can only rekey accounts where you control the private key.',
          );
        } else {
          showDialog(
            'Signer Not Known',
            'Who signs for this account could not be looked up. Check your connection and try again.',
          );
        }
        return;
      }
    }
    navigate('RekeyAccount', { accountId: account.id });
  };

  const showRecoveryPhrase = (shown: AccountRecord) =>
    showDialog(
      'Show Recovery Phrase',
      `The 25-word recovery phrase of ${nameWithAddress(shown)} will be displayed. Make sure you are in a private location.`,
      [
        { text: 'Cancel', style: 'cancel' },
        {
          text: 'Continue',
          onPress: () => navigate('ShowRecoveryPhrase', { accountAddress: shown.address }),
        },
      ],
    );

  const remove = async () => {
    if (!account) {
      showDialog('No Active Account', 'Please select an account to delete.');
      return;
    }
    const { id } = account;
    const name = nameWithAddress(account);
    const consequences = await describeDeletion(account);
    if (!isFocused()) return; // the user has left the settings in the meantime
    showDialog(
      'Delete Account',
      `Are you sure you want to delete ${name}? This action cannot be undone.${consequences}`,
      [
        { text: 'Cancel', style: 'cancel' },
        { text: 'Delete', style: 'destructive', onPress: () => void deleteAccount(id, name) },
      ],
    );
  };

  return {
    account,
    rename,
    renameById,
    rekey,
    /** Whether the app is looking up who signs for a watch account, before it can be rekeyed. */
    isCheckingSigner,
    remove: () => run(remove),
    /** Whether the app is looking up what depends on the account, before it asks to confirm the deletion. */
    isCheckingDeletion,
    showRecoveryPhrase:
      account && hasOwnKey(account) ? () => showRecoveryPhrase(account) : undefined,
    renaming: accountToRename && {
      initialName: accountToRename.label,
      accountDisplayName: accountName(accountToRename),
      isSubmitting: isRenaming,
      onCancel: () => !isRenaming && setAccountToRename(undefined),
      onConfirm: confirmRename,
    },
  };
}

async function deleteAccount(accountId: string, name: string): Promise<void> {
  try {
    await useWalletStore.getState().deleteAccount(accountId);
    showDialog('Account Deleted', `${name} has been removed.`);
  } catch (error) {
    showDialog('Delete Failed', errorMessage(error, 'Failed to delete the account.'));
  }
}
