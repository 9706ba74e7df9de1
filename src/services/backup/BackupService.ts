import { files } from '@/platform/files/files';
import { appVersion } from '@/platform/updates/buildInfo';
import type { AppMode } from '@/services/signer/types';
import { parseJson } from '@/utils/json/parseJson';
import { collectAccounts } from './collect/collectAccounts';
import { collectExperimental, collectFriends, collectSettings } from './collect/collectSettings';
import { BackupError, withBackupError } from './format/BackupError';
import {
  BACKUP_FORMAT,
  type BackupEnvelope,
  decryptBackup,
  encryptBackup,
  envelopeText,
} from './format/envelope';
import type { BackupPayload } from './format/payload';
import {
  type BackupSummary,
  type RestoreSummary,
  performFullRestore,
  withCheckedBackup,
} from './restore/fullRestore';
import { findChanges, type RestoreChanges } from './restore/changes';
import { findLostKeys, type LostKeys } from './restore/existingKeys';

export interface BackupProgress {
  step:
    | 'collecting'
    | 'encrypting'
    | 'saving'
    | 'reading'
    | 'validating'
    | 'decrypting'
    | 'clearing'
    | 'restoring';
  /** In per cent. */
  progress: number;
  message: string;
}

export interface BackupFileResult {
  filename: string;
  /** A temporary file, which the user still has to save or share. */
  fileUri: string;
  fileContent: string;
  size: number;
  accountCount: number;
  createdAt: string;
}

/** The content of a backup, and what its restore would change and delete. */
export interface CheckedFile extends BackupSummary, RestoreChanges {
  lostKeys?: LostKeys;
}

export const BACKUP_EXTENSION = '.zunbackup';
const FOLDER = 'backups';

type Report = (step: BackupProgress['step'], progress: number, message: string) => void;

let listener: ((progress: BackupProgress) => void) | undefined;
const report: Report = (step, progress, message) =>
  BackupService.reportProgress({ step, progress, message });

/** Creates password-encrypted backup files and restores them. All errors are `BackupError`s. */
export class BackupService {
  static setProgressCallback(callback: (progress: BackupProgress) => void): void {
    listener = callback;
  }

  static clearProgressCallback(): void {
    listener = undefined;
  }

  static reportProgress(progress: BackupProgress): void {
    listener?.(progress);
  }

  /** The password encrypts the file. The PIN is needed to read the recovery phrases. */
  static createBackup(password: string, pin?: string): Promise<BackupFileResult> {
    return withBackupError('Backup failed', 'COLLECTION_FAILED', async () => {
      const payload = await collect(pin);
      report('encrypting', 60, 'Encrypting backup...');
      const fileContent = envelopeText(await encryptBackup(JSON.stringify(payload), password));
      report('saving', 80, 'Saving backup file...');
      const filename = `zun-wallet-${localDate()}${BACKUP_EXTENSION}`;
      const fileUri = await files.writeTemporary(FOLDER, filename, fileContent);
      report('saving', 100, 'Backup complete!');
      const { accounts, createdAt } = payload;
      const size = fileContent.length;
      return { filename, fileUri, fileContent, size, accountCount: accounts.length, createdAt };
    });
  }

  /** Makes the same checks as a restore, without changing anything. */
  static validateBackupFile(fileUri: string, password: string): Promise<CheckedFile> {
    return withBackupError('Validation failed', 'INVALID_FILE_FORMAT', async () =>
      withCheckedBackup(
        await openBackup(fileUri, password),
        async ({ summary, accounts, values }) => ({
          ...summary,
          ...(await findChanges(accounts, values)),
          lostKeys: await findLostKeys(accounts),
        }),
      ),
    );
  }

  /** The phone keeps its mode (wallet or signer), unless the user has chosen another one. */
  static restoreBackup(
    fileUri: string,
    password: string,
    chosenMode?: AppMode,
  ): Promise<RestoreSummary> {
    return withBackupError('Restore failed', 'RESTORE_FAILED', async () =>
      withCheckedBackup(await openBackup(fileUri, password, report), async (backup) => {
        report('clearing', 50, 'Clearing existing data...');
        report('restoring', 60, 'Restoring accounts...');
        const summary = await performFullRestore(backup, chosenMode);
        report('restoring', 100, 'Restore complete!');
        return summary;
      }),
    );
  }

  /** Returns whether the file was shared, or undefined if the platform doesn't report it. */
  static async shareBackup(fileUri: string): Promise<boolean | undefined> {
    if (!(await files.canShare(fileUri))) {
      throw new BackupError('Sharing is not available on this device', 'FILE_WRITE_FAILED');
    }
    return files.share(fileUri, 'Save Zun Wallet Backup');
  }

  /** Never rejects. */
  static cleanupTempFiles(): Promise<void> {
    return files.deleteTemporary(FOLDER, BACKUP_EXTENSION).catch(() => undefined);
  }
}

async function collect(pin?: string): Promise<BackupPayload> {
  report('collecting', 10, 'Collecting account data...');
  const accounts = await collectAccounts(pin);
  report('collecting', 30, 'Collecting settings...');
  const settings = await collectSettings();
  report('collecting', 40, 'Collecting friends...');
  const friends = await collectFriends();
  report('collecting', 50, 'Collecting preferences...');
  const experimental = await collectExperimental();
  const createdAt = new Date().toISOString();
  return { version: 1, createdAt, appVersion, accounts, settings, friends, experimental };
}

/** Decrypts a backup file and returns its payload, which still has to be validated. */
async function openBackup(
  fileUri: string,
  password: string,
  reportProgress?: Report,
): Promise<unknown> {
  reportProgress?.('reading', 10, 'Reading backup file...');
  const envelope = parseJson<BackupEnvelope | null>(await files.read(fileUri));
  if (envelope === undefined) {
    throw new BackupError('Invalid backup file format', 'INVALID_FILE_FORMAT');
  }
  reportProgress?.('validating', 20, 'Validating backup...');
  if (envelope?.format !== BACKUP_FORMAT) {
    throw new BackupError('Not a valid Zun Wallet backup file', 'INVALID_FILE_FORMAT');
  }
  reportProgress?.('decrypting', 40, 'Decrypting backup...');
  const payload = parseJson(await decryptBackup(envelope, password));
  if (payload === undefined) throw new BackupError('Backup data is corrupted', 'DECRYPTION_FAILED');
  return payload;
}

function localDate(now = new Date()): string {
  const parts = [now.getFullYear(), now.getMonth() + 1, now.getDate()];
  return parts.map((part) => String(part).padStart(2, '0')).join('-');
}
