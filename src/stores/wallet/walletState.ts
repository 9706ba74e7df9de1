import { MultiAccountWalletService } from '@/services/accounts/MultiAccountWalletService';
import type { AccountRecord, WalletRecord } from '@/services/model/types';
import { reuseUnchanged } from '@/utils/reuseUnchanged';
import type { GetWallet, WalletState } from './types';

type WalletSlice = Pick<WalletState, 'wallet'>;

/** Reads the stored wallet. Unchanged accounts keep their identity. */
export async function readWallet(get: GetWallet): Promise<WalletSlice> {
  const stored = await MultiAccountWalletService.getCurrentWallet();
  return { wallet: reuseUnchanged(get().wallet, stored, idOf) };
}

function idOf(member: object): unknown {
  return 'id' in member && member.id;
}

export function changeWallet(change: (wallet: WalletRecord) => Partial<WalletRecord>) {
  return ({ wallet }: WalletSlice): WalletSlice => ({
    wallet: wallet && { ...wallet, ...change(wallet) },
  });
}

/** For `set`: changes one account's record. */
export function changeAccount(
  accountId: string,
  change: (account: AccountRecord) => AccountRecord,
): (state: WalletSlice) => WalletSlice {
  return changeWallet(({ accounts }) => ({
    accounts: accounts.map((account) => (account.id === accountId ? change(account) : account)),
  }));
}

export function findAccount({ wallet }: WalletSlice, accountId: string): AccountRecord | undefined {
  return wallet?.accounts.find(({ id }) => id === accountId);
}

/** Prefers the account in the store, as an address never changes. */
export async function addressOf(accountId: string, get: GetWallet): Promise<string> {
  const account = findAccount(get(), accountId);
  return (account ?? (await MultiAccountWalletService.getAccount(accountId))).address;
}
