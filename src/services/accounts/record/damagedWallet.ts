import { secureStorage, storage } from '@/platform/adapters';
import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import type { AccountMetadataRecord } from '@/services/keyStore/records/records';
import { newWallet } from './newRecords';
import { AccountType, type AccountRecord, type WalletRecord } from '@/services/model/types';

const DAMAGED_KEY = 'zun_wallet_metadata_damaged';
const UNTOLD_KEY = 'zun_wallet_damage_untold';

/** Puts a text that is no wallet record aside, encrypted: an old one may hold recovery phrases. */
export async function keepDamagedWallet(text: string): Promise<void> {
  await storage.setItem(UNTOLD_KEY, 'true');
  const kept: string[] = JSON.parse((await secureStorage.getItem(DAMAGED_KEY)) ?? '[]');
  if (kept.includes(text)) return;
  await secureStorage.setItem(DAMAGED_KEY, JSON.stringify([...kept, text]));
}

/** Whether the wallet was rebuilt from its keys. Accounts without one were lost, and may be added again. */
export const isRebuilt = async (): Promise<boolean> =>
  (await secureStorage.getItem(DAMAGED_KEY)) !== null;

export async function forgetDamagedWallets(): Promise<void> {
  await secureStorage.deleteItem(DAMAGED_KEY);
  await markDamageTold();
}

/** Whether a damaged record was replaced and the user does not know yet. */
export const isDamageUntold = async (): Promise<boolean> =>
  (await storage.getItem(UNTOLD_KEY)) !== null;

export const markDamageTold = (): Promise<void> => storage.removeItem(UNTOLD_KEY);

/** A wallet of the accounts whose keys are on this phone; null when there are none. */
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
