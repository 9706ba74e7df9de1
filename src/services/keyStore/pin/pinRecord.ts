import { bytesToHex, hexToBytes, utf8ToBytes } from '@noble/hashes/utils.js';
import { crypto, secureStorage, storage } from '@/platform/adapters';
import { pbkdf2Sha256 } from '@/platform/crypto/kdf';
import { isPin } from './pin';
import { pinAttempts } from './PinAttempts';
import { readSecureText } from '@/services/keyStore/records/storedTexts';
import { parseJson } from '@/utils/json/parseJson';

const PIN_KEY = 'zun_wallet_pin';
const SALT_KEY = 'zun_wallet_salt';
const PIN_ITERATIONS = 8000;
const LEGACY_PIN_ITERATIONS = 1000;

/**
 * The stored form of the PIN. Hash and salt are in one record, as no PIN would match if the app were killed between two
 * separate writes.
 */
export interface PinRecord {
  hash: string;
  /** Missing in the oldest records, which were only a hash. */
  iterations?: number;
  /** Missing in records of earlier versions, which stored the salt under its own key. */
  salt?: string;
}

export async function readPinRecord(): Promise<PinRecord | null> {
  const text = await readSecureText(PIN_KEY);
  return text ? parsePinRecord(text) : null;
}

/** Whether this is the stored PIN. If its hash has fewer iterations than today, it is replaced. */
export async function matchesStoredPin(pin: string): Promise<boolean> {
  const stored = isPin(pin) && (await readPinRecord());
  if (!stored) return false;
  const salt = stored.salt ?? (await readSecureText(SALT_KEY));
  if (!salt || !isHex(salt)) return false; // lost or damaged, so no PIN can match

  const candidates = stored.iterations
    ? [stored.iterations]
    : [PIN_ITERATIONS, LEGACY_PIN_ITERATIONS];
  for (const iterations of candidates) {
    if ((await hashPin(pin, salt, iterations)) !== stored.hash) continue;
    if (iterations !== PIN_ITERATIONS) {
      await writePin(pin, salt).catch((error) => {
        console.warn('Failed to upgrade stored PIN metadata:', error);
      });
    }
    return true;
  }
  return false;
}

/** The salt of the PIN that was set since the app started. */
let saltOfNewPin: string | undefined;

export async function writeNewPin(pin: string): Promise<void> {
  const salt = bytesToHex(await crypto.getRandomBytes(32));
  await writePin(pin, salt);
  saltOfNewPin = salt;
  pinAttempts.reset(); // the failed attempts were for the old PIN
}

/** Whether the stored PIN was set before the app last started. */
export async function hasPinOfEarlierRun(): Promise<boolean> {
  const stored = await readPinRecord();
  return stored !== null && (!stored.salt || stored.salt !== saltOfNewPin);
}

/** Copies of earlier versions are deleted first: otherwise the next read could restore the PIN from them. */
export async function deletePin(): Promise<void> {
  await storage.multiRemove([PIN_KEY, SALT_KEY]);
  await secureStorage.deleteItem(PIN_KEY);
  await secureStorage.deleteItem(SALT_KEY);
}

async function writePin(pin: string, salt: string): Promise<void> {
  const hash = await hashPin(pin, salt, PIN_ITERATIONS);
  const record: PinRecord = { hash, iterations: PIN_ITERATIONS, salt };
  await secureStorage.setItem(PIN_KEY, JSON.stringify(record));
  // The new PIN is valid now, so the following errors must not be reported as a failure
  try {
    await secureStorage.setItem(SALT_KEY, salt); // for earlier versions of the app
    await storage.multiRemove([PIN_KEY, SALT_KEY]);
  } catch (error) {
    console.warn('Failed to tidy up after writing the PIN:', error);
  }
}

function parsePinRecord(text: string): PinRecord {
  if (!text.startsWith('{')) return { hash: text };
  const record = parseJson(text) as Partial<PinRecord> | undefined;
  if (record?.hash && typeof record.iterations === 'number') return record as PinRecord;
  console.error('Failed to parse stored PIN metadata');
  return { hash: text };
}

const isHex = (text: string) => /^(?:[0-9a-f]{2})+$/i.test(text);

async function hashPin(pin: string, salt: string, iterations: number): Promise<string> {
  return bytesToHex(await pbkdf2Sha256(utf8ToBytes(pin), hexToBytes(salt), iterations, 32));
}
