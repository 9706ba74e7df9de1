/*
 * Applies an edit to the store first and then has the wallet service store it, so the screen
 * doesn't wait. When storing fails, most edits read the stored wallet back, while a label is
 * undone by itself. In both cases the error goes on to the caller.
 */
import { MultiAccountWalletService } from '@/services/accounts/MultiAccountWalletService';
import type { AccountRecord } from '@/services/model/types';
import { changeAccount, changeWallet, findAccount, readWallet } from '@/stores/wallet/walletState';
import type { AccountEditActions, GetWallet, SetWallet, WalletStore } from '@/stores/wallet/types';

/** Edits are shown at once and stored in the background. Without a wallet they do nothing. */
export function accountEditActions(set: SetWallet, get: GetWallet): AccountEditActions {
  /** If the edit can't be stored, the stored wallet is shown again. */
  async function edit(
    shown: (state: WalletStore) => Pick<WalletStore, 'wallet'>,
    store: () => Promise<unknown>,
  ): Promise<void> {
    if (!get().wallet) return;
    set(shown);
    try {
      await store();
    } catch (error) {
      // If reading fails too, the empty change leaves the edit on show, and the caller still gets
      // the error from storing.
      set(await readWallet(get).catch(() => ({})));
      throw error;
    }
  }

  // The same `change` is used for the shown account and handed to the service, so it must depend
  // on nothing but its argument.
  const editAccount = (accountId: string, change: (account: AccountRecord) => AccountRecord) =>
    edit(changeAccount(accountId, change), () =>
      MultiAccountWalletService.updateAccountMetadata(accountId, change),
    );

  return {
    updateAccountLabel: async (accountId, text) => {
      if (!get().wallet) return;
      // '  Savings ' becomes 'Savings', and '   ' becomes undefined, which removes the label.
      const label = text.trim() || undefined;
      const previous = findAccount(get(), accountId)?.label;
      set(changeAccount(accountId, (account) => ({ ...account, label })));
      // Remembers the object that this edit produced. The stored account replaces it only while
      // that very object is still in the wallet, so an edit made in the meantime is not
      // overwritten.
      const renamed = findAccount(get(), accountId);
      try {
        const stored = await MultiAccountWalletService.updateAccountLabel(accountId, text);
        set(changeAccount(accountId, (account) => (account === renamed ? stored : account)));
      } catch (error) {
        // Restores only the label, and only if it has not been changed again
        set(
          changeAccount(accountId, (account) =>
            account.label === label ? { ...account, label: previous } : account,
          ),
        );
        throw error;
      }
    },
    updateAccountColor: (accountId, color) =>
      editAccount(accountId, (account) => ({ ...account, color })),
    toggleAccountVisibility: (accountId) =>
      editAccount(accountId, (account) => ({ ...account, isHidden: !account.isHidden })),
    updateWalletSettings: (changes) =>
      edit(
        changeWallet(({ settings }) => ({ settings: { ...settings, ...changes } })),
        () => MultiAccountWalletService.updateSettings(changes),
      ),
  };
}
