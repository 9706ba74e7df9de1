/*
 * Looks up names for accounts in batches, puts them into the account states and keeps avatars in
 * the account records. `load` does the work for all three actions: it marks the accounts as
 * loading, asks for their addresses' names, shows these and then passes each to `storeAvatar`. An
 * avatar is removed only if the name has none or `hasNoName` confirms that the name is gone.
 */
import { MultiAccountWalletService } from '@/services/accounts/MultiAccountWalletService';
import type { AccountRecord } from '@/services/model/types';
import { IlumoService } from '@/services/network/names/ilumo';
import type { NameInfo } from '@/services/network/types';
import { accountStateOf, changeAccountState } from '@/stores/wallet/accountState';
import { addressOf, changeAccount, findAccount } from '@/stores/wallet/walletState';
import type { AccountState, GetWallet, NameActions, SetWallet } from '@/stores/wallet/types';

/** True only if the service says so: when it can't be reached, the known avatar is kept. */
async function hasNoName(address: string): Promise<boolean> {
  const ilumo = IlumoService.getInstance();
  if (!ilumo.isServiceEnabled()) return false;
  // A failed lookup becomes undefined, which differs from the null that means no name.
  return (await ilumo.findName(address).catch(() => undefined)) === null;
}

/** Loads the Ilumo names and avatars of accounts. */
export function nameActions(set: SetWallet, get: GetWallet): NameActions {
  const changeAll = (accountIds: string[], change: (accountId: string) => Partial<AccountState>) =>
    accountIds.forEach((id) => set(changeAccountState(id, change(id))));

  /** Stores the avatar in the account's record, so that it is shown without a lookup. */
  async function storeAvatar(accountId: string, name: NameInfo | null): Promise<void> {
    const account = findAccount(get(), accountId);
    // Also covers an account without an avatar whose name wasn't found: both sides are undefined,
    // so no confirming lookup is made.
    if (!account || name?.avatar === account.avatarUrl) return;
    if (!name && !(await hasNoName(account.address))) return;
    const avatar = name?.avatar;
    // Without an avatar this is undefined as well, so the time is removed along with the picture.
    const avatarUpdatedAt = avatar && new Date().toISOString();
    const change = (account: AccountRecord) => ({ ...account, avatarUrl: avatar, avatarUpdatedAt });
    // The same function changes the store and the stored record, each from its own current value,
    // so other fields of either are kept.
    set(changeAccount(accountId, change));
    await MultiAccountWalletService.updateAccountMetadata(accountId, change);
  }

  async function load(accountIds: string[]): Promise<void> {
    // Skips accounts that are loading or have a name. A null name counts as missing and is looked
    // up again.
    const missing = accountIds.filter((id) => {
      const { isIlumoLoading, ilumoName } = accountStateOf(get(), id);
      return !isIlumoLoading && !ilumoName;
    });
    if (missing.length === 0) return;
    // Set before the first `await`, so an overlapping load already sees the flag and skips these
    // accounts.
    changeAll(missing, () => ({ isIlumoLoading: true }));
    try {
      // `Promise.all` keeps the order, so `addresses[index]` below belongs to `missing[index]`.
      // One address that can't be read fails the whole batch.
      const addresses = await Promise.all(missing.map((id) => addressOf(id, get)));
      const found = await IlumoService.getInstance().getNames(addresses);
      const names = new Map(missing.map((id, index) => [id, found.get(addresses[index]!) ?? null]));
      // Names are shown before the avatars are stored; if storing fails, the names stay and only
      // the error is logged.
      changeAll(missing, (id) => ({ ilumoName: names.get(id), isIlumoLoading: false }));
      await Promise.all(Array.from(names, ([id, name]) => storeAvatar(id, name)));
    } catch (error) {
      console.error('Failed to load Ilumo name:', error);
      changeAll(missing, () => ({ isIlumoLoading: false }));
    }
  }

  return {
    loadIlumoName: (accountId) => load([accountId]),
    loadIlumoNamesBatch: load,
    refreshAllIlumoNames: () => load(get().wallet?.accounts.map(({ id }) => id) ?? []),
  };
}
