import { secureStorage, storage } from '@/platform/adapters';
import type { AccountRecord } from '@/services/model/types';
import { parseJson } from '@/utils/json/parseJson';
import { addToAccountList, removeFromAccountList } from './accountList';
import {
  type AccountMetadataRecord,
  type AccountSecretRecord,
  type StoredAuthMethod,
  metadataKeyOf,
} from './records';

export const secretKeyOf = (accountId: string) => `zun_account_secret_${accountId}`;
/** The secure-store key under which earlier versions kept an account's metadata and its encrypted key together. */
const combinedKeyOf = (accountId: string) => `zun_account_${accountId}`;

type CombinedRecord = AccountMetadataRecord & { encryptedPrivateKey?: string };

export async function readSecret(accountId: string): Promise<AccountSecretRecord | null> {
  const read = () => secureStorage.getItem(secretKeyOf(accountId));
  const text = (await read()) ?? ((await migrateLegacyAccountData(accountId)) && (await read()));
  return text ? parseSecret(text) : null;
}

export const parseSecret = (text: string): AccountSecretRecord | null =>
  parseRecord(text, 'Failed to parse account secret payload');

export async function readMetadata(accountId: string): Promise<AccountMetadataRecord | null> {
  const text = await storage.getItem(metadataKeyOf(accountId));
  if (!text) return migrateLegacyAccountData(accountId);
  return parseRecord(text, 'Failed to parse account metadata');
}

export const writeSecret = (record: AccountSecretRecord): Promise<void> =>
  secureStorage.setItem(secretKeyOf(record.accountId), JSON.stringify(record));

export const writeMetadata = (record: AccountMetadataRecord): Promise<void> =>
  storage.setItem(metadataKeyOf(record.accountId), JSON.stringify(record));

/** Also deletes a combined record, from which the next read would restore the key. */
export async function deleteSecret(accountId: string): Promise<void> {
  await secureStorage.deleteItem(combinedKeyOf(accountId));
  await secureStorage.deleteItem(secretKeyOf(accountId));
}

/** The list entry is deleted last, so that an interrupted deletion can be repeated. */
export async function deleteRecords(accountId: string): Promise<void> {
  await deleteSecret(accountId);
  await storage.removeItem(metadataKeyOf(accountId));
  await removeFromAccountList(accountId);
}

export function metadataOf(
  account: AccountRecord,
  authMethod: StoredAuthMethod,
): AccountMetadataRecord {
  const { publicKey, createdAt, importedAt, avatarUrl, avatarUpdatedAt } = account;
  return {
    accountId: account.id,
    address: account.address,
    type: account.type,
    publicData: {
      publicKey,
      label: account.label || '',
      color: account.color || '#000000',
      createdAt,
      importedAt,
      avatarUrl,
      avatarUpdatedAt,
    },
    authMethod,
    lastAccessed: new Date().toISOString(),
  };
}

/**
 * Splits a combined record of an earlier version and returns its metadata, or null if there is none. The combined
 * record is deleted last, so that an interrupted migration is repeated.
 */
export async function migrateLegacyAccountData(
  accountId: string,
): Promise<AccountMetadataRecord | null> {
  const text = await secureStorage.getItem(combinedKeyOf(accountId));
  if (!text) return null;
  const combined = parseRecord<CombinedRecord>(text, 'Failed to migrate legacy account data');
  if (!combined) return null;

  const { encryptedPrivateKey, ...metadata } = combined;
  // If an earlier migration was interrupted, a newer form of the key may already be stored, which must be kept
  if (encryptedPrivateKey && !(await secureStorage.getItem(secretKeyOf(accountId)))) {
    await writeSecret({ accountId, encryptedPrivateKey, authMethod: metadata.authMethod });
  }
  await addToAccountList(accountId);
  await writeMetadata(metadata);
  await secureStorage.deleteItem(combinedKeyOf(accountId)).catch(() => undefined); // it isn't read any more
  return metadata;
}

function parseRecord<T extends object>(text: string, errorText: string): T | null {
  const record = parseJson(text);
  if (typeof record === 'object' && record) return record as T;
  console.error(errorText);
  return null;
}
