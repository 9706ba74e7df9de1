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
import { type Dependents, findDependents, nameWithAddress } from '@/services/keyLoss/dependents';
import { settings } from '@/services/preferences/settings';
import type { RestoredAccount } from './readAccounts';

export interface LostKeys {
  /** The accounts whose keys go, by name and address. */
  names: string[];
  /** Other accounts, here or in the backup, that nobody can sign for without these keys. */
  dependents: Dependents;
}

/** The keys that a restore deletes from this phone and does not bring back. */
export async function findLostKeys(restored: RestoredAccount[]): Promise<LostKeys | undefined> {
  const here = (await readWallet())?.accounts ?? [];
  const coming = restored.map(({ account }) => account);
  const lost: AccountRecord[] = [];
  for (const account of here) {
    if (accountAt({ accounts: coming }, account.address)) continue;
    // One that can't be read now goes too
    const isHere = await AccountSecureStorage.hasKey(account.id).catch(() => hasOwnKey(account));
    if (isHere) lost.push(account);
  }
  if (lost.length === 0) return undefined;
  // Under the names that they have here, where they have one
  const all = [...here, ...coming.filter(({ address }) => !accountAt({ accounts: here }, address))];
  const keys = lost.map(({ address }) => address);
  const isOffline = (await settings.appMode.load()) === 'signer';
  const dependents = await findDependents(keys, all, isOffline ? [] : AVAILABLE_NETWORKS);
  return { names: lost.map(nameWithAddress), dependents };
}

/**
 * The restored accounts with what this phone has of them. A backup may list an account as watched or as on another
 * device while its only key is here: such a key stays, under its id, and the account signs with it.
 */
export async function joinAccountsHere(
  restored: RestoredAccount[],
  old: WalletRecord | null,
): Promise<{ accounts: AccountRecord[]; keptIds: string[] }> {
  const accounts: AccountRecord[] = [];
  const keptIds: string[] = [];
  for (const { account, secretKey } of restored) {
    const before = accountAt(old ?? { accounts: [] }, account.address);
    const hasOnlyKey = before && !secretKey && (await AccountSecureStorage.hasKey(before.id));
    if (hasOnlyKey) keptIds.push(before.id);
    const joined = hasOnlyKey ? withKeyOf(before, account) : account;
    accounts.push(before ? withLookOf(before, joined) : joined);
  }
  return { accounts, keptIds };
}

/** Anybody can write a backup, and call their own account by the name of yours, and yours "old, empty". */
function withLookOf(before: AccountRecord, account: AccountRecord): AccountRecord {
  const { label, color, avatarUrl, isHidden } = before;
  return { ...account, label, color, avatarUrl, isHidden };
}

function withKeyOf(before: AccountRecord, account: AccountRecord): AccountRecord {
  const own = ownAccount(before);
  const kind: OwnKind =
    own.type === AccountType.STANDARD
      ? { ...standardKind, hasBackup: own.hasBackup, derivationPath: own.derivationPath }
      : standardKind;
  return { ...withOwnKind(account, kind), id: before.id };
}
