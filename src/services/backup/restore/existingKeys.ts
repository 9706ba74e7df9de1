import { accountAt } from '@/services/accounts/record/walletAccounts';
import { readWallet } from '@/services/accounts/record/walletRecord';
import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import { hasOwnKey, ownAccount, standardKind, withOwnKind } from '@/services/model/ownAccount';
import {
  type AccountRecord,
  AccountType,
  type OwnKind,
  type WalletRecord,
} from '@/services/model/types';
import { AVAILABLE_NETWORKS } from '@/services/network/networks';
import { type Dependents, findDependents } from '@/services/keyLoss/dependents';
import { nameWithAddress } from '@/services/network/names/accountName';
import { settings } from '@/services/preferences/settings';
import { keepAppearances } from './appearance';
import type { RestoredAccount } from './readAccounts';

export interface LostKeys {
  /** The accounts whose keys are deleted, by name and address. */
  names: string[];
  /** Other accounts, on this phone or in the backup, that need these keys for signing. */
  dependents: Dependents;
}

/** Includes keys that can't be read now, as a restore would delete them too. */
export const isKeyOnPhone = (account: AccountRecord): Promise<boolean> =>
  AccountSecureStorage.hasKey(account.id).catch(() => hasOwnKey(account));

/**
 * Finds the accounts with keys that a restore would delete from this phone and that aren't in the backup. Their keys may be
 * missing here: after a move to a new phone, only the account list still says that the old one has them.
 */
export async function findLostKeys(restored: RestoredAccount[]): Promise<LostKeys | undefined> {
  const currentAccounts = (await readWallet())?.accounts ?? [];
  const restoredAccounts = restored.map(({ account }) => account);
  const lost: AccountRecord[] = [];
  for (const account of currentAccounts) {
    if (accountAt({ accounts: restoredAccounts }, account.address)) continue;
    if (hasOwnKey(account) || (await isKeyOnPhone(account))) lost.push(account);
  }
  if (lost.length === 0) return undefined;
  // Accounts that are also in the backup are listed with their current names
  const all = [
    ...currentAccounts,
    ...restoredAccounts.filter(({ address }) => !accountAt({ accounts: currentAccounts }, address)),
  ];
  const keys = lost.map(({ address }) => address);
  const isOffline = (await settings.appMode.load()) === 'signer';
  const dependents = await findDependents(keys, all, isOffline ? [] : AVAILABLE_NETWORKS);
  return { names: lost.map(nameWithAddress), dependents };
}

/**
 * Merges the restored accounts with those on this phone. A key that is on this phone but not in the backup is kept,
 * even if the backup lists its account as a watch account or with another signing device. If it is missing here, a watch
 * account would hide that the old phone may hold the only one.
 */
export async function keepExistingKeys(
  restored: RestoredAccount[],
  old: WalletRecord | null,
): Promise<{ accounts: AccountRecord[]; keptIds: string[] }> {
  const accounts: AccountRecord[] = [];
  const keptIds: string[] = [];
  for (const { account, secretKey } of restored) {
    const before = accountAt(old ?? { accounts: [] }, account.address);
    const isOnlyKey = before && !secretKey && (await AccountSecureStorage.hasKey(before.id));
    if (isOnlyKey) keptIds.push(before.id);
    const isMissing = before && hadKey(before) && ownAccount(account).type === AccountType.WATCH;
    accounts.push(isOnlyKey || isMissing ? withKeyOf(before, account) : account);
  }
  return { accounts: keepAppearances(accounts, old?.accounts), keptIds };
}

/** Not `hasOwnKey`, which also assumes a key where earlier versions recorded none. */
const hadKey = (account: AccountRecord): boolean =>
  account.type === AccountType.REKEYED
    ? account.originalOwner
    : account.type === AccountType.STANDARD;

function withKeyOf(before: AccountRecord, account: AccountRecord): AccountRecord {
  const own = ownAccount(before);
  const kind: OwnKind =
    own.type === AccountType.STANDARD
      ? { ...standardKind, hasBackup: own.hasBackup, derivationPath: own.derivationPath }
      : standardKind;
  return { ...withOwnKind(account, kind), id: before.id };
}
