import { MultiAccountWalletService } from '@/services/accounts/MultiAccountWalletService';
import type { AccountRecord } from '@/services/model/types';
import { changeAccount, changeWallet, heldAccount, readWallet } from '@/stores/wallet/walletState';
import type { AccountEditActions, GetWallet, SetWallet, WalletStore } from '@/stores/wallet/types';

/** Edits show at once and are stored behind the screen's back; nothing happens without a wallet. */
export function accountEditActions(set: SetWallet, get: GetWallet): AccountEditActions {
  /** When the edit can't be stored, what is stored shows again. */
  async function edit(
    shown: (state: WalletStore) => Pick<WalletStore, 'wallet'>,
    store: () => Promise<unknown>,
  ): Promise<void> {
    if (!get().wallet) return;
    set(shown);
    try {
      await store();
    } catch (error) {
      set(await readWallet(get).catch(() => ({})));
      throw error;
    }
  }

  const editAccount = (accountId: string, change: (account: AccountRecord) => AccountRecord) =>
    edit(changeAccount(accountId, change), () =>
      MultiAccountWalletService.updateAccountMetadata(accountId, change),
    );

  return {
    updateAccountLabel: async (accountId, text) => {
      if (!get().wallet) return;
      const label = text.trim() || undefined;
      const previous = heldAccount(get(), accountId)?.label;
      set(changeAccount(accountId, (account) => ({ ...account, label })));
      const renamed = heldAccount(get(), accountId);
      try {
        const stored = await MultiAccountWalletService.updateAccountLabel(accountId, text);
        set(changeAccount(accountId, (account) => (account === renamed ? stored : account)));
      } catch (error) {
        // Only the name goes back, and only if nobody has given another one meanwhile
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
