import { appStorage } from '@/platform/storage/appStorage';
import { BackupError, failingAs } from '@/services/backup/format/BackupError';
import type { BackupSettings } from '@/services/backup/format/payload';
import { type StoredName, storedKeys } from '@/services/backup/format/storedKeys';
import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import { type AccountRecord, AccountType } from '@/services/model/types';
import { accountName } from '@/services/network/names/accountName';
import { forgetHeldData } from '@/services/reset/farewells';
import { isObject, membersOf, textOf, timeOf } from './members';
import { type RestoredAccount, readAccounts, wipeKeys } from './readAccounts';
import { checkedFriends } from './checkedFriends';
import {
  type StoredValues,
  readPreferences,
  readSecurity,
  readSignerSettings,
} from './readSettings';
import { replaceWallet } from './replaceWallet';

type AccountTypes = Record<'standard' | 'watch' | 'rekeyed' | 'ledger' | 'remoteSigner', number>;

/** What a backup holds, for whoever has to confirm its restore. */
export interface BackupSummary {
  /** Empty when the backup does not say. */
  createdAt: string;
  appVersion: string;
  /** Its entries, also those that can't be restored. */
  accountCount: number;
  accountTypes: AccountTypes;
  hasFriends: boolean;
  friendsCount: number;
  hasRemoteSignerSettings: boolean;
}

export interface RestoreSummary {
  accountCount: number;
  ledgerAccountCount: number;
  standardAccountCount: number;
  watchAccountCount: number;
  rekeyedAccountCount: number;
  remoteSignerAccountCount: number;
  /** False when they could not be written. The accounts are restored all the same. */
  settingsRestored: boolean;
  friendsCount: number;
  remoteSignerSettingsRestored: boolean;
  /** Names of the accounts that the backup had without their keys, which this phone had. The PIN stays with them. */
  keptKeys: string[];
}

/** A payload that has passed every check, in the form in which it is stored. */
export interface CheckedBackup {
  summary: BackupSummary;
  accounts: RestoredAccount[];
  security: BackupSettings['security'];
  values: StoredValues;
}

/** Checks a whole payload and derives its keys, which exist for the length of the work. */
export async function withCheckedBackup<T>(
  payload: unknown,
  work: (backup: CheckedBackup) => T | Promise<T>,
): Promise<T> {
  const { version, accounts: entries, settings, experimental, ...rest } = membersOf(payload);
  if (!version || !Array.isArray(entries)) {
    throw new BackupError('Invalid backup structure', 'INVALID_FILE_FORMAT');
  }
  const { security, remoteSigner } = membersOf(settings);
  const friends = checkedFriends(rest.friends);
  const values = {
    ...readPreferences(settings, experimental),
    ...(await readSignerSettings(remoteSigner)),
    friends: friends.length > 0 ? friends : undefined,
  };
  const accounts = await readAccounts(entries);
  const summary = {
    createdAt: timeOf(rest.createdAt) ?? '',
    appVersion: textOf(rest.appVersion) ?? 'unknown',
    accountCount: entries.length,
    accountTypes: countTypes(accounts.map(({ account }) => account)),
    hasFriends: friends.length > 0,
    friendsCount: friends.length,
    hasRemoteSignerSettings: isObject(remoteSigner),
  };
  try {
    return await work({ summary, accounts, security: readSecurity(security), values });
  } finally {
    wipeKeys(accounts);
  }
}

/**
 * Replaces the wallet and what a backup carries beside it. It writes to the stores only: the app has to start
 * anew afterwards. A failure means that nothing has changed.
 */
export async function performFullRestore(backup: CheckedBackup): Promise<RestoreSummary> {
  const { summary, security, values } = backup;
  const { accounts, keptKeys } = await failingAs(
    'Failed to restore accounts',
    'RESTORE_FAILED',
    () => replaceWallet(backup.accounts),
  );
  await forgetHeldData(); // not earlier: a restore that fails leaves the app as it was

  const texts = Object.entries(values).flatMap(([name, value]): [string, string][] => {
    if (value === undefined) return [];
    const text = typeof value === 'object' ? JSON.stringify(value) : String(value);
    return [[storedKeys[name as StoredName], text]];
  });
  const isWritten = await succeeds(() => appStorage.multiSet(texts));
  const isCleared = await succeeds(() => clearOldData(isWritten ? texts.map(([key]) => key) : []));
  const isSecured = await succeeds(async () => {
    // Where a key stays, no set-up follows in which its owner would decide
    if (keptKeys.length === 0)
      await AccountSecureStorage.setBiometricEnabled(security.biometricEnabled);
    await AccountSecureStorage.setPinTimeout(security.pinTimeout);
  });

  const { standard, watch, rekeyed, ledger, remoteSigner } = countTypes(accounts);
  return {
    accountCount: accounts.length,
    ledgerAccountCount: ledger,
    standardAccountCount: standard,
    watchAccountCount: watch,
    rekeyedAccountCount: rekeyed,
    remoteSignerAccountCount: remoteSigner,
    settingsRestored: isWritten && isCleared && isSecured,
    friendsCount: isWritten ? summary.friendsCount : 0,
    remoteSignerSettingsRestored: isWritten && summary.hasRemoteSignerSettings,
    keptKeys: keptKeys.map(accountName),
  };
}

function countTypes(accounts: AccountRecord[]): AccountTypes {
  const count = (type: AccountType) => accounts.filter((account) => account.type === type).length;
  return {
    standard: count(AccountType.STANDARD),
    watch: count(AccountType.WATCH),
    rekeyed: count(AccountType.REKEYED),
    ledger: count(AccountType.LEDGER),
    remoteSigner: count(AccountType.REMOTE_SIGNER),
  };
}

/** The old wallet's balances, claims and messages, and its settings where the backup had none. */
async function clearOldData(written: string[]): Promise<void> {
  const replaced: string[] = Object.values(storedKeys);
  const isOld = (key: string) =>
    replaced.includes(key) ? !written.includes(key) : /balance_cache|claimable|messages/.test(key);
  await appStorage.multiRemove((await appStorage.getAllKeys()).filter(isOld));
}

async function succeeds(write: () => Promise<void>): Promise<boolean> {
  try {
    await write();
    return true;
  } catch (error) {
    console.error('Failed to restore settings:', error);
    return false;
  }
}
