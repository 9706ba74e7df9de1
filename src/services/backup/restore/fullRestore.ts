import { appStorage } from '@/platform/storage/appStorage';
import { BackupError, failingAs } from '@/services/backup/format/BackupError';
import { valueAt } from '@/services/backup/format/payload';
import { type AccountRecord, AccountType } from '@/services/model/types';
import { accountName } from '@/services/network/names/accountName';
import { deleteMessagesExceptOf } from '@/services/messaging/storage/messageStorage';
import { settings } from '@/services/preferences/settings';
import { clearDataInMemory, runCleanups } from '@/services/reset/cleanups';
import type { AppMode } from '@/services/signer/types';
import { isObject, asObject, asText, asIsoTime } from '@/utils/json/untrustedJson';
import { type RestoredAccount, readAccounts, wipeKeys } from './readAccounts';
import { replaceWallet } from './replaceWallet';
import { type SettingValues, readSettings, replaceGuards, replaceSettings } from './settingValues';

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
  values: SettingValues;
}

/** Checks a whole payload and derives its keys, which exist for the length of the work. */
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
 * Replaces the wallet and what a backup carries beside it. It writes to the stores only: the app has to start
 * anew afterwards. A failure means that nothing has changed.
 */
export async function performFullRestore(
  { summary, values, accounts: restored }: CheckedBackup,
  chosenMode?: AppMode,
): Promise<RestoreSummary> {
  const appMode = chosenMode ?? (await readMode());
  const signerConfig = values.signerConfig ?? (await settings.signerConfig.load());
  const { accounts, keptKeys } = await failingAs(
    'Failed to restore accounts',
    'RESTORE_FAILED',
    () => inMode(appMode, () => replaceWallet(restored)),
  );
  // Not earlier: a restore that fails leaves the app as it was
  await (appMode === 'signer' ? runCleanups() : clearDataInMemory());

  const isWritten = await succeeds(() => replaceSettings({ ...values, appMode, signerConfig }));
  const isCleared = await succeeds(() => forgetOldData(accounts));
  // Anybody can write a backup: what guards a key that it did not bring stays too
  const isSecured = keptKeys.length > 0 || (await succeeds(() => replaceGuards(values)));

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

const readMode = async () => (await settings.appMode.load()) ?? 'wallet';

/** Wherever the app ends, the keys of a signer phone are in no wallet that goes online. */
async function inMode<T>(appMode: AppMode, replace: () => Promise<T>): Promise<T> {
  const modeBefore = await readMode();
  if (appMode === modeBefore || appMode === 'wallet') return replace();
  await settings.appMode.save(appMode);
  return replace().catch(async (error) => {
    await settings.appMode.save(modeBefore);
    throw error;
  });
}

/** Balances, claims, and the messages of accounts that are gone: what an account has sent is nowhere else. */
async function forgetOldData(accounts: AccountRecord[]): Promise<void> {
  const isOld = (key: string) => /balance_cache|claimable|processed_requests/.test(key);
  await appStorage.multiRemove((await appStorage.getAllKeys()).filter(isOld));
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
