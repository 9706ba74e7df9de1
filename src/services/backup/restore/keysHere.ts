import { readWallet } from '@/services/accounts/record/walletRecord';
import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import { hasOwnKey, ownAccount, standardKind, withOwnKind } from '@/services/model/ownAccount';
import {
  type AccountRecord,
  AccountType,
  type OwnKind,
  type WalletRecord,
} from '@/services/model/types';
import { accountName } from '@/services/network/names/accountName';
import type { RestoredAccount } from './readAccounts';

/** The wallet's accounts whose keys a restore deletes and does not bring back, by name. */
export async function namesOfLostKeys(restored: RestoredAccount[]): Promise<string[]> {
  const coming = new Set(restored.map(({ account }) => account.address));
  const names: string[] = [];
  for (const account of (await readWallet())?.accounts ?? []) {
    if (coming.has(account.address)) continue;
    // One that can't be read now goes too
    const isHere = await AccountSecureStorage.hasKey(account.id).catch(() => hasOwnKey(account));
    if (isHere) names.push(accountName(account));
  }
  return names;
}

/**
 * The restored accounts with the keys that are on this phone. A backup may list an account as watched or as on
 * another device while its only key is here: such a key stays, under its id, and the account signs with it.
 */
export async function joinKeysHere(
  restored: RestoredAccount[],
  old: WalletRecord | null,
): Promise<{ accounts: AccountRecord[]; keptIds: string[] }> {
  const accounts: AccountRecord[] = [];
  const keptIds: string[] = [];
  for (const { account, secretKey } of restored) {
    const before = old?.accounts.find(({ address }) => address === account.address);
    if (before && !secretKey && (await AccountSecureStorage.hasKey(before.id))) {
      keptIds.push(before.id);
      accounts.push(withKeyOf(before, account));
    } else accounts.push(account);
  }
  return { accounts, keptIds };
}

function withKeyOf(before: AccountRecord, account: AccountRecord): AccountRecord {
  const own = ownAccount(before);
  const kind: OwnKind =
    own.type === AccountType.STANDARD
      ? { ...standardKind, hasBackup: own.hasBackup, derivationPath: own.derivationPath }
      : standardKind;
  return { ...withOwnKind(account, kind), id: before.id };
}
