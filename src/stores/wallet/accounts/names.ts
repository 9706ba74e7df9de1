import { MultiAccountWalletService } from '@/services/accounts/MultiAccountWalletService';
import type { AccountRecord } from '@/services/model/types';
import { IlumoService } from '@/services/network/names/ilumo';
import type { NameInfo } from '@/services/network/types';
import { accountStateOf, changeAccountState } from '@/stores/wallet/accountState';
import { addressOf, changeAccount, heldAccount } from '@/stores/wallet/walletState';
import type { AccountState, GetWallet, NameActions, SetWallet } from '@/stores/wallet/types';

/** Nobody having answered is no reason to take a known picture away. */
async function hasNoName(address: string): Promise<boolean> {
  const ilumo = IlumoService.getInstance();
  if (!ilumo.isServiceEnabled()) return false;
  return (await ilumo.findName(address).catch(() => undefined)) === null;
}

/** The Ilumo names of the accounts, and the pictures that come with them. */
export function nameActions(set: SetWallet, get: GetWallet): NameActions {
  const changeAll = (accountIds: string[], change: (accountId: string) => Partial<AccountState>) =>
    accountIds.forEach((id) => set(changeAccountState(id, change(id))));

  /** A picture is kept with its account, so that it shows without a lookup. */
  async function keepPicture(accountId: string, name: NameInfo | null): Promise<void> {
    const held = heldAccount(get(), accountId);
    if (!held || name?.avatar === held.avatarUrl) return;
    if (!name && !(await hasNoName(held.address))) return;
    const avatar = name?.avatar;
    const avatarUpdatedAt = avatar && new Date().toISOString();
    const change = (account: AccountRecord) => ({ ...account, avatarUrl: avatar, avatarUpdatedAt });
    set(changeAccount(accountId, change));
    await MultiAccountWalletService.updateAccountMetadata(accountId, change);
  }

  async function load(accountIds: string[]): Promise<void> {
    const wanted = accountIds.filter((id) => {
      const { isIlumoLoading, ilumoName } = accountStateOf(get(), id);
      return !isIlumoLoading && !ilumoName;
    });
    if (wanted.length === 0) return;
    changeAll(wanted, () => ({ isIlumoLoading: true }));
    try {
      const addresses = await Promise.all(wanted.map((id) => addressOf(id, get)));
      const found = await IlumoService.getInstance().getNames(addresses);
      const names = new Map(wanted.map((id, index) => [id, found.get(addresses[index]!) ?? null]));
      changeAll(wanted, (id) => ({ ilumoName: names.get(id), isIlumoLoading: false }));
      await Promise.all(Array.from(names, ([id, name]) => keepPicture(id, name)));
    } catch (error) {
      console.error('Failed to load Ilumo name:', error);
      changeAll(wanted, () => ({ isIlumoLoading: false }));
    }
  }

  return {
    loadIlumoName: (accountId) => load([accountId]),
    loadIlumoNamesBatch: load,
    refreshAllIlumoNames: () => load(get().wallet?.accounts.map(({ id }) => id) ?? []),
  };
}
