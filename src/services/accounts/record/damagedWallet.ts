import { secureStorage, storage } from '@/platform/adapters';
import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import type { AccountMetadataRecord } from '@/services/keyStore/records/records';
import { newWallet } from './newRecords';
import { AccountType, type AccountRecord, type WalletRecord } from '@/services/model/types';

const DAMAGED_KEY = 'zun_wallet_metadata_damaged';
const UNREPORTED_KEY = 'zun_wallet_damage_untold';

/** Keeps a damaged wallet record in the secure store, as old records may contain recovery phrases. */
export async function archiveDamagedWallet(text: string): Promise<void> {
  await storage.setItem(UNREPORTED_KEY, 'true');
  const archived: string[] = JSON.parse((await secureStorage.getItem(DAMAGED_KEY)) ?? '[]');
  if (archived.includes(text)) return;
  await secureStorage.setItem(DAMAGED_KEY, JSON.stringify([...archived, text]));
}

/** Whether the record was damaged and the wallet rebuilt from its keys, so that accounts without a key are missing. */
export const wasWalletRebuilt = async (): Promise<boolean> =>
  (await secureStorage.getItem(DAMAGED_KEY)) !== null;

export async function deleteDamagedWallets(): Promise<void> {
  await secureStorage.deleteItem(DAMAGED_KEY);
  await markDamageReported();
}

/** Whether the user must still be told that a damaged record was replaced. */
export const isDamageUnreported = async (): Promise<boolean> =>
  (await storage.getItem(UNREPORTED_KEY)) !== null;

export const markDamageReported = (): Promise<void> => storage.removeItem(UNREPORTED_KEY);

/** Creates a wallet with the accounts whose keys are on this phone, or returns null if there are none. */
export async function rebuildWallet(): Promise<WalletRecord | null> {
  const ids = await AccountSecureStorage.getAllAccountIds();
  const stored = await Promise.all(ids.map((id) => AccountSecureStorage.readMetadata(id)));
  const [first, ...others] = stored
    .filter((metadata) => metadata?.type === AccountType.STANDARD)
    .map((metadata) => accountFrom(metadata!));
  return first ? newWallet([first, ...others]) : null;
}

function accountFrom(metadata: AccountMetadataRecord): AccountRecord {
  const { label, ...publicData } = metadata.publicData;
  return {
    ...publicData,
    ...(label && { label }),
    id: metadata.accountId,
    address: metadata.address,
    isHidden: false,
    lastUsed: metadata.lastAccessed,
    type: AccountType.STANDARD,
    mnemonic: '',
    hasBackup: false,
  };
}
