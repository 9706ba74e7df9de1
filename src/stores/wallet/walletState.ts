import { MultiAccountWalletService } from '@/services/accounts/MultiAccountWalletService';
import type { AccountRecord, WalletRecord } from '@/services/model/types';
import { reuseUnchanged } from '@/utils/reuseUnchanged';
import type { GetWallet, WalletState } from './types';

type HeldWallet = Pick<WalletState, 'wallet'>;

/** The wallet as it is stored now. Accounts that did not change keep their identity. */
export async function readWallet(get: GetWallet): Promise<HeldWallet> {
  const stored = await MultiAccountWalletService.getCurrentWallet();
  return { wallet: reuseUnchanged(get().wallet, stored, accountId) };
}

function accountId(member: object): unknown {
  return 'id' in member && member.id;
}

export function changeWallet(change: (wallet: WalletRecord) => Partial<WalletRecord>) {
  return ({ wallet }: HeldWallet): HeldWallet => ({
    wallet: wallet && { ...wallet, ...change(wallet) },
  });
}

/** A change of one held account, made on its record at the moment of the write. */
export function changeAccount(
  accountId: string,
  change: (account: AccountRecord) => AccountRecord,
): (state: HeldWallet) => HeldWallet {
  return changeWallet(({ accounts }) => ({
    accounts: accounts.map((account) => (account.id === accountId ? change(account) : account)),
  }));
}

export function heldAccount({ wallet }: HeldWallet, accountId: string): AccountRecord | undefined {
  return wallet?.accounts.find(({ id }) => id === accountId);
}

/** An address never changes, so the held record is as good as the stored one. */
export async function addressOf(accountId: string, get: GetWallet): Promise<string> {
  const account = heldAccount(get(), accountId);
  return (account ?? (await MultiAccountWalletService.getAccount(accountId))).address;
}
