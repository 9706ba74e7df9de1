import { type NavigationProp, useNavigation } from '@react-navigation/native';
import { useState } from 'react';

import { showDialog } from '@/platform/dialogs/dialogs';
import { describeMailLoss } from '@/services/messaging/storage/mailStorage';
import { hasOwnKey } from '@/services/model/ownAccount';
import { type AccountRecord, AccountType } from '@/services/model/types';
import { formatAddress } from '@/services/network/names/addressDisplay';
import { lastKnownAuthAddress } from '@/services/secure/signers';
import { useActiveAccount, useWalletStore } from '@/stores/walletStore';
import { errorMessage } from '@/utils/errors/errorMessage';
import type { RouteParamList } from '@/navigation/routes';

export const displayNameOf = ({ label, address }: AccountRecord): string =>
  label?.trim() || formatAddress(address);

/** What can be done with the active account, and the renaming of any. */
export function useAccountSettings() {
  const { navigate } = useNavigation<NavigationProp<RouteParamList>>();
  const account = useActiveAccount();
  const [renamed, setRenamed] = useState<AccountRecord>();
  const [isRenaming, setIsRenaming] = useState(false);

  const rename = () => {
    if (account) setRenamed(account);
    else showDialog('No Active Account', 'Please select an account to rename.');
  };

  const renameById = (accountId: string) => {
    const found = useWalletStore.getState().wallet?.accounts.find(({ id }) => id === accountId);
    if (found) setRenamed(found);
    else showDialog('Account Not Found', 'Unable to locate the selected account.');
  };

  const confirmRename = async (name: string) => {
    if (!renamed) return;
    setIsRenaming(true);
    try {
      await useWalletStore.getState().updateAccountLabel(renamed.id, name);
      setRenamed(undefined);
    } catch (error) {
      showDialog('Rename Failed', errorMessage(error) || 'Failed to rename the account.');
    }
    setIsRenaming(false);
  };

  const rekey = () => {
    if (!account) showDialog('No Active Account', 'Please select an account first.');
    else if (account.type !== AccountType.WATCH)
      navigate('RekeyAccount', { accountId: account.id });
    else
      showDialog(
        'Cannot Rekey Watch Account',
        'Watch-only accounts cannot be rekeyed. You can only rekey accounts where you control the private key.',
      );
  };

  const showRecoveryPhrase = (accountAddress: string) =>
    showDialog(
      'Show Recovery Phrase',
      'Your 25-word recovery phrase will be displayed. Make sure you are in a private location.',
      [
        { text: 'Cancel', style: 'cancel' },
        { text: 'Continue', onPress: () => navigate('ShowRecoveryPhrase', { accountAddress }) },
      ],
    );

  const remove = async () => {
    if (!account) {
      showDialog('No Active Account', 'Please select an account to delete.');
      return;
    }
    const { id } = account;
    const name = displayNameOf(account);
    const loss = lossOf(account) + (await describeMailLoss(account.address));
    showDialog(
      'Delete Account',
      `Are you sure you want to delete ${name}? This action cannot be undone.${loss}`,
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
    remove,
    showRecoveryPhrase:
      account && hasOwnKey(account) ? () => showRecoveryPhrase(account.address) : undefined,
    renaming: renamed && {
      initialName: renamed.label,
      accountDisplayName: displayNameOf(renamed),
      isSubmitting: isRenaming,
      onCancel: () => !isRenaming && setRenamed(undefined),
      onConfirm: confirmRename,
    },
  };
}

/** The wallet may hold the only copy of the key, and others may depend on it. */
function lossOf(account: AccountRecord): string {
  if (!hasOwnKey(account)) return '';
  const others = (useWalletStore.getState().wallet?.accounts ?? [])
    .filter((other) => lastKnownAuthAddress(other) === account.address)
    .map(displayNameOf);
  const lost =
    others.length > 0 ? `it, or for what is rekeyed to it (${others.join(', ')}),` : 'it';
  return `\n\nIts key is deleted from this phone. Without its recovery phrase or a backup, nobody can sign for ${lost} any more.`;
}

async function deleteAccount(accountId: string, name: string): Promise<void> {
  try {
    await useWalletStore.getState().deleteAccount(accountId);
    showDialog('Account Deleted', `${name} has been removed.`);
  } catch (error) {
    showDialog('Delete Failed', errorMessage(error) || 'Failed to delete the account.');
  }
}
