/*
 * Validates scanned entries and compares them with the wallet's accounts. `readKnownAccounts`
 * describes what the wallet has, and `processAccountData` uses that to decide whether an entry is
 * new, a duplicate, an upgrade of a watch account or a replacement for a missing key. Secrets go
 * to `accountSecrets`, and the result refers to them by id.
 */
import {
  importFromMnemonic,
  importFromPrivateKey,
} from '@/services/accounts/record/keyConversions';
import { generateId } from '@/services/accounts/record/newRecords';
import { importAdvice } from '@/services/accounts/record/importAdvice';
import { distinctLabel } from '@/services/accounts/record/distinctLabel';
import { readWallet } from '@/services/accounts/record/walletRecord';
import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import { type AccountRecord, AccountType } from '@/services/model/types';
import { isValidAddress } from '@/utils/codecs/address';
import { sanitizeAccountLabel } from '@/utils/sanitizeText';
import { type ScannedAccountSecret, storeAccountSecret } from './accountSecrets';
import type { ScannedAccount } from './types';

export type KnownAccount = Pick<AccountRecord, 'id' | 'address' | 'type' | 'label'> & {
  /**
   * This phone has no usable key, for example because it was restored from a system backup, and the key isn't on another
   * device either. An import then adds the key.
   */
  isKeyMissing?: boolean;
  /** Set if the key is on another device. */
  importAdvice?: string;
};

const MEMBERS = ['address', 'name', 'mnemonic', 'privateKey'] as const;
type Entry = Partial<Record<(typeof MEMBERS)[number], string>>;

/** The wallet's accounts, to recognise duplicates among the scanned ones. */
export async function readKnownAccounts(): Promise<KnownAccount[]> {
  // Without a wallet there are no known accounts, so nothing is a duplicate.
  const accounts = (await readWallet())?.accounts ?? [];
  return Promise.all(
    accounts.map(async (account) => {
      const advice = importAdvice(account);
      // Advice means that the key is on another device, so its absence here is not a loss to
      // repair.
      const isKeyMissing = !advice && !(await AccountSecureStorage.hasUsableKey(account.id));
      return { ...account, isKeyMissing, importAdvice: advice };
    }),
  );
}

export const isImportable = ({ isValid, isDuplicate }: ScannedAccount) => isValid && !isDuplicate;

export const generateAccountId = () => generateId('scanned');

export const generateDefaultName = (type: ScannedAccount['type']): string =>
  `${type === 'watch' ? 'Watch' : 'Imported'} Account ${new Date().toLocaleDateString()}`;

export function invalidAccount(
  type: ScannedAccount['type'],
  name: string,
  errorMessage: string,
): ScannedAccount {
  const id = generateAccountId();
  return { id, type, address: '', name, isValid: false, errorMessage, isDuplicate: false };
}

/** Validates an entry of a QR code. Its recovery phrase or key is only kept in `accountSecrets`, not in the result. */
export function processAccountData(data: unknown, known: KnownAccount[] = []): ScannedAccount {
  // `Object(null)` is an empty object, so reading members can't throw; such an entry ends as one
  // without account data.
  const members = Object(data) as Record<string, unknown>;
  // Null and undefined count as absent, but `7` or `[]` makes the entry invalid before any string
  // method is called on it.
  const invalidMember = MEMBERS.find((member) => typeof (members[member] ?? '') !== 'string');
  if (invalidMember)
    return invalidAccount(
      'watch',
      'Invalid Account',
      `Invalid entry: ${invalidMember} is not text`,
    );

  const entry = members as Entry;
  const secret = {
    mnemonic: entry.mnemonic?.trim(),
    privateKey: entry.privateKey?.trim().replace(/^0x/i, ''),
  };
  const { type, address, errorMessage } = identify(entry.address ?? '', secret);
  const isFull = type === 'standard';
  // For an entry with a key, this compares the address derived from the key, not the one the entry
  // claims.
  const existing = known.find((account) => account.address === address);
  const isUpgrade = isFull && existing?.type === AccountType.WATCH;
  // A scanned key for a known address is no duplicate if the account is only watched or lacks its
  // key. A scanned address alone is a duplicate in both cases.
  const isDuplicate = Boolean(existing) && !isUpgrade && !(isFull && existing?.isKeyMissing);
  const label = sanitizeAccountLabel(entry.name);
  const name = errorMessage ? label : distinctLabel(label, address, known); // needs a valid address
  return {
    id: generateAccountId(),
    type,
    address,
    name: name ?? existing?.label ?? generateDefaultName(type),
    secretId: isFull && !isDuplicate ? storeAccountSecret(secret) : undefined,
    isValid: !errorMessage,
    errorMessage,
    isDuplicate,
    importAdvice: isFull && isDuplicate ? existing?.importAdvice : undefined,
    isUpgrade,
    existingAccountId: isUpgrade ? existing.id : undefined,
  };
}

/**
 * Prefers the phrase to the key and the key to the address. There is no fallback: a wrong phrase
 * makes the entry invalid even if a correct key follows, as ignoring it could import another
 * account than the phrase suggests.
 */
function identify(
  address: string,
  { mnemonic, privateKey }: ScannedAccountSecret,
): Pick<ScannedAccount, 'type' | 'address' | 'errorMessage'> {
  // Invalid entries have the type `watch`, so `processAccountData` stores no secret for them.
  const invalid = (errorMessage: string) => ({ type: 'watch' as const, address, errorMessage });
  try {
    const full = mnemonic
      ? importFromMnemonic(mnemonic)
      : privateKey && importFromPrivateKey(privateKey);
    // Returns the derived address and ignores the claimed one, so key and address belong together.
    if (full) return { type: 'standard', address: full.address };
  } catch {
    return invalid(mnemonic ? 'Invalid mnemonic phrase' : 'Invalid private key');
  }
  if (!address) return invalid('No valid account data provided');
  return isValidAddress(address) ? { type: 'watch', address } : invalid('Invalid address');
}
