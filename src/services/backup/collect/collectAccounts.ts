import { MultiAccountWalletService } from '@/services/accounts/MultiAccountWalletService';
import { findMissingKeys } from '@/services/accounts/record/missingKeys';
import { BackupError, withBackupError } from '@/services/backup/format/BackupError';
import type { BackupAccountEntry } from '@/services/backup/format/payload';
import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import { type OwnAccount, ownAccount, standardKind, withKind } from '@/services/model/ownAccount';
import { type AccountRecord, AccountType } from '@/services/model/types';
import { nameWithAddress } from '@/services/network/names/accountName';
import { SecureKeyManager } from '@/services/secure/SecureKeyManager';
import { errorMessage } from '@/utils/errors/errorMessage';

type Fields = Partial<BackupAccountEntry>;

/** Returns all accounts with their recovery phrases. Rejects if one can't be read, as a backup must be complete. */
export function collectAccounts(pin?: string): Promise<BackupAccountEntry[]> {
  return withBackupError('Failed to collect accounts', 'COLLECTION_FAILED', async () => {
    const entries: BackupAccountEntry[] = [];
    try {
      for (const account of await MultiAccountWalletService.getAllAccounts()) {
        entries.push(await createEntry(account, pin));
      }
    } finally {
      AccountSecureStorage.clearPrivateKeyCache(); // it contains all keys of the wallet now
    }
    return entries;
  });
}

async function createEntry(account: AccountRecord, pin?: string): Promise<BackupAccountEntry> {
  const { id, address, type, label, color, publicKey, createdAt, importedAt } = account;
  const { avatarUrl, isHidden } = account;
  const common = { id, address, type, label, color, publicKey, createdAt, importedAt };
  const entry = { ...common, avatarUrl, isHidden };
  if (account.type !== AccountType.REKEYED)
    return { ...entry, ...(await collectTypeFields(account, pin)) };

  const { authAddress, rekeyedAt, originalOwner, canSign, rekeyedFrom } = account;
  const rekeyed = { ...entry, authAddress, rekeyedAt, originalOwner, canSign, rekeyedFrom };
  const own = ownAccount(account);
  if (account.ownKind) return { ...rekeyed, ...(await collectTypeFields(own, pin)) };
  // Records of earlier versions have no `ownKind`, so check if there is a key, or if it is missing
  if (!originalOwner && !(await AccountSecureStorage.hasKey(id))) return rekeyed;
  return { ...rekeyed, ...(await collectTypeFields(withKind(own, standardKind), pin)) };
}

async function collectTypeFields(account: OwnAccount, pin?: string): Promise<Fields> {
  switch (account.type) {
    case AccountType.STANDARD: {
      const { derivationPath, hasBackup } = account;
      return { mnemonic: await phraseOf(account, pin), derivationPath, hasBackup };
    }
    case AccountType.WATCH:
      return { source: account.source, notes: account.notes };
    case AccountType.LEDGER: {
      const { deviceId, derivationIndex, derivationPath, deviceName } = account;
      return { deviceId, derivationIndex, ledgerDerivationPath: derivationPath, deviceName };
    }
    case AccountType.REMOTE_SIGNER: {
      const { signerDeviceId, signerDeviceName, pairedAt, lastSigningActivity } = account;
      return { signerDeviceId, signerDeviceName, pairedAt, lastSigningActivity };
    }
    default:
      console.warn(`Unknown account type during backup: ${(account as AccountRecord).type}`);
      return {};
  }
}

async function phraseOf({ id, address, label }: AccountRecord, pin?: string): Promise<string> {
  try {
    return await SecureKeyManager.getMnemonic(address, pin);
  } catch (cause) {
    const missing = await findMissingKeys();
    const reason = missing.some((account) => account.id === id)
      ? `This phone does not have the keys of ${missing.map(nameWithAddress).join(', ')}. Import each account with its recovery phrase, or delete it here.`
      : errorMessage(cause);
    throw new BackupError(
      `Failed to retrieve mnemonic for account ${label || address}: ${reason}`,
      'AUTHENTICATION_REQUIRED',
      { cause },
    );
  }
}
