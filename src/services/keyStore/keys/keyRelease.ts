import { secureStorage } from '@/platform/adapters';
import {
  AccountError,
  AccountNotFoundError,
  AccountRetrievalError,
  AccountStorageError,
  AuthenticationRequiredError,
} from '@/services/model/errors';
import { errorMessage } from '@/utils/errors/errorMessage';
import {
  parseSecret,
  readMetadata,
  readSecret,
  secretKeyOf,
  writeMetadata,
} from '@/services/keyStore/records/accountStore';
import { readBiometricFlag } from '@/services/keyStore/records/authSettings';
import { runExclusive } from '@/services/keyStore/storeQueue';
import { matchesStoredPin } from '@/services/keyStore/pin/pinRecord';
import type { AccountSecretRecord } from '@/services/keyStore/records/records';
import { PrivateKeyCache } from './privateKeyCache';

interface Caller {
  resolve(key: Uint8Array): void;
  reject(error: unknown): void;
}

const privateKeyCache = new PrivateKeyCache();
const inFlightRequests = new Map<string, Caller[]>();

/**
 * All other folders get secret keys only from this function. Requests for the same key with the same credential share
 * one decryption, whose result is cached for up to a minute. Each caller gets its own copy.
 */
export function getPrivateKey(
  accountId: string,
  pin?: string,
  prompt?: string,
): Promise<Uint8Array> {
  const cacheKey = cacheKeyOf(accountId, pin);
  const cached = privateKeyCache.get(cacheKey);
  if (cached) return Promise.resolve(cached);

  return new Promise((resolve, reject) => {
    const caller = { resolve, reject };
    const waiting = inFlightRequests.get(cacheKey);
    if (waiting) waiting.push(caller);
    else startRelease(cacheKey, caller, () => releaseKey(accountId, pin, prompt));
  });
}

/** Always shows a biometric prompt. The signatures of the next minute then need none. */
export async function releaseWithBiometrics(accountId: string, prompt: string): Promise<void> {
  privateKeyCache.delete(cacheKeyOf(accountId));
  (await getPrivateKey(accountId, undefined, prompt)).fill(0);
}

const cacheKeyOf = (accountId: string, pin?: string) => `${accountId}-${pin || 'biometric'}`;

export function clearPrivateKeyCache(): void {
  privateKeyCache.clear();
  inFlightRequests.clear(); // their callers still get the key, but it isn't cached
}

function startRelease(cacheKey: string, first: Caller, release: () => Promise<Uint8Array>): void {
  const callers = [first];
  const isCleared = () => inFlightRequests.get(cacheKey) !== callers;
  inFlightRequests.set(cacheKey, callers);
  release().then(
    (key) => {
      if (!isCleared()) {
        inFlightRequests.delete(cacheKey);
        privateKeyCache.set(cacheKey, key);
      }
      // Each caller gets a copy, as it may wipe it before the next one runs
      for (const caller of callers) caller.resolve(key.slice());
      key.fill(0);
    },
    (error) => {
      if (!isCleared()) inFlightRequests.delete(cacheKey);
      for (const caller of callers) caller.reject(error);
    },
  );
}

async function releaseKey(accountId: string, pin?: string, prompt?: string): Promise<Uint8Array> {
  try {
    const record = await (pin
      ? readWithPin(accountId, pin)
      : readWithBiometrics(accountId, prompt));
    if (!record) throw await missingKeyError(accountId);
    if (!record.encryptedPrivateKey) throw new AccountStorageError(NO_KEY);
    const { decryptPrivateKey } = await import('./accountKeys'); // loaded on demand, as the cipher is large
    const key = await decryptPrivateKey(record, pin);
    void updateLastAccessed(accountId);
    return key;
  } catch (cause) {
    if (cause instanceof AccountError) throw cause;
    throw new AccountRetrievalError(`Failed to retrieve private key: ${errorMessage(cause)}`, {
      cause,
    });
  }
}

const NO_KEY = 'Private key not available for this account';

async function readWithPin(accountId: string, pin: string): Promise<AccountSecretRecord | null> {
  // Checking the PIN is slow, so the encrypted key is read at the same time
  const reading = secureStorage.getItem(secretKeyOf(accountId));
  reading.catch(() => undefined); // handled below, after the PIN is checked
  if (!(await runExclusive(() => matchesStoredPin(pin)))) {
    throw new AuthenticationRequiredError('Invalid PIN');
  }
  try {
    const text = await reading;
    return text ? parseSecret(text) : await runExclusive(() => readSecret(accountId));
  } catch (cause) {
    throw new AuthenticationRequiredError('Failed to access private key with PIN', { cause });
  }
}

async function readWithBiometrics(
  accountId: string,
  prompt = 'Authenticate to access private key',
): Promise<AccountSecretRecord | null> {
  if (!(await runExclusive(readBiometricFlag))) {
    throw new AuthenticationRequiredError('PIN required to access private key');
  }
  let text: string | null;
  try {
    text = await secureStorage.getItemWithAuth(secretKeyOf(accountId), { prompt });
  } catch (cause) {
    const message = 'Biometric authentication failed or was cancelled';
    throw new AuthenticationRequiredError(message, { cause });
  }
  return text ? parseSecret(text) : runExclusive(() => readSecret(accountId));
}

async function missingKeyError(accountId: string): Promise<Error> {
  const isKnown = await runExclusive(() => readMetadata(accountId));
  return isKnown ? new AccountStorageError(NO_KEY) : new AccountNotFoundError();
}

async function updateLastAccessed(accountId: string): Promise<void> {
  try {
    await runExclusive(async () => {
      const metadata = await readMetadata(accountId);
      if (metadata) await writeMetadata({ ...metadata, lastAccessed: new Date().toISOString() });
    });
  } catch (error) {
    console.warn(`Failed to update last accessed time: ${errorMessage(error)}`);
  }
}
