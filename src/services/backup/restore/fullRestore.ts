import { generalStorage } from '@/platform/storage/generalStorage';
import { BackupError, withBackupError } from '@/services/backup/format/BackupError';
import { valueAt } from '@/services/backup/format/payload';
import { type AccountRecord, AccountType } from '@/services/model/types';
import { nameWithAddress } from '@/services/network/names/accountName';
import { deleteMessagesExceptOf } from '@/services/messaging/storage/messageStorage';
import { settings } from '@/services/preferences/settings';
import { clearDataInMemory, runCleanups } from '@/services/reset/cleanups';
import type { AppMode } from '@/services/signer/types';
import { isObject, asObject, asText, asIsoTime } from '@/utils/json/untrustedJson';
import { type RestoredAccount, readAccounts, wipeKeys } from './readAccounts';
import { replaceWallet } from './replaceWallet';
import {
  type SettingValues,
  readSettings,
  replaceLockSettings,
  replaceSettings,
} from './settingValues';

type AccountTypes = Record<'standard' | 'watch' | 'rekeyed' | 'ledger' | 'remoteSigner', number>;

/** The content of a backup, which the user sees before confirming its restore. */
export interface BackupSummary {
  /** Empty if the backup doesn't contain a valid time. */
  createdAt: string;
  appVersion: string;
  /** Includes accounts that can't be restored. */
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
  /** False if the settings could not be written. The accounts are restored nevertheless. */
  settingsRestored: boolean;
  friendsCount: number;
  remoteSignerSettingsRestored: boolean;
  /**
   * Names of the accounts whose keys were only on this phone and not in the backup. If there are any, the PIN is kept.
   */
  keptKeys: string[];
}

/** The validated content of a backup, ready to be stored. */
export interface CheckedBackup {
  summary: BackupSummary;
  accounts: RestoredAccount[];
  values: SettingValues;
}

/** Validates a payload and calls `work` with its content. The keys in it are wiped afterwards. */
export async function withCheckedBackup<T>(
  payload: unknown,
  work: (backup: CheckedBackup) => T | Promise<T>,
): Promise<T> {
  const { version, accounts: entries, createdAt, appVersion } = asObject(payload);
  if (!version || !Array.isArray(entries)) {
    throw new BackupError('Invalid backup structure', 'INVALID_FILE_FORMAT');
  }
  const values = readSettings(payload);
  const { friends = [] } = values;
  const accounts = await readAccounts(entries);
  const summary = {
    createdAt: asIsoTime(createdAt) ?? '',
    appVersion: asText(appVersion) ?? 'unknown',
    accountCount: entries.length,
    accountTypes: countTypes(accounts.map(({ account }) => account)),
    hasFriends: friends.length > 0,
    friendsCount: friends.length,
    hasRemoteSignerSettings: isObject(valueAt(payload, 'settings.remoteSigner')),
  };
  try {
    return await work({ summary, accounts, values });
  } finally {
    wipeKeys(accounts);
  }
}

/**
 * Replaces the wallet, the settings and all other data that a backup contains. The app must be restarted afterwards, as
 * only the stored data changes. If this rejects, nothing has changed.
 */
export async function performFullRestore(
  { summary, values, accounts: restored }: CheckedBackup,
  chosenMode?: AppMode,
): Promise<RestoreSummary> {
  const appMode = chosenMode ?? (await settings.appMode.load()) ?? 'wallet';
  const signerConfig = values.signerConfig ?? (await settings.signerConfig.load());
  const { accounts, keptKeys } = await withBackupError(
    'Failed to restore accounts',
    'RESTORE_FAILED',
    () => replaceWallet(restored, appMode),
  );
  // Only now, as a failed restore must not change anything
  await (appMode === 'signer' ? runCleanups() : clearDataInMemory());

  const isWritten = await succeeds(() => replaceSettings({ ...values, appMode, signerConfig }));
  const isCleared = await succeeds(() => deleteOldData(accounts));
  // Keys that were already here keep their lock settings, as the backup may be from a stranger
  const isSecured = keptKeys.length > 0 || (await succeeds(() => replaceLockSettings(values)));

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
    keptKeys: keptKeys.map(nameWithAddress),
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

/** Deletes cached data, and the messages of accounts that were not restored. */
async function deleteOldData(accounts: AccountRecord[]): Promise<void> {
  const isOld = (key: string) => /balance_cache|claimable|processed_requests/.test(key);
  await generalStorage.multiRemove((await generalStorage.getAllKeys()).filter(isOld));
  await deleteMessagesExceptOf(accounts);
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
