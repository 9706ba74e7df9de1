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
import { ReleasedKeys } from './releasedKeys';

interface Caller {
  resolve(key: Uint8Array): void;
  reject(error: unknown): void;
}

const privateKeyCache = new ReleasedKeys();
const inFlightRequests = new Map<string, Caller[]>();

/**
 * The only way out for a secret key. Requests for one key with one credential share a release and then
 * its result for up to a minute; each caller gets a copy of its own.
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

/** Always asks for a finger or face; the signatures of the next minute then need no prompt of their own. */
export async function releaseWithBiometrics(accountId: string, prompt: string): Promise<void> {
  privateKeyCache.drop(cacheKeyOf(accountId));
  (await getPrivateKey(accountId, undefined, prompt)).fill(0);
}

const cacheKeyOf = (accountId: string, pin?: string) => `${accountId}-${pin || 'biometric'}`;

export function clearPrivateKeyCache(): void {
  privateKeyCache.clear();
  inFlightRequests.clear(); // they still answer their callers, but leave nothing behind
}

function startRelease(cacheKey: string, first: Caller, release: () => Promise<Uint8Array>): void {
  const callers = [first];
  const isForgotten = () => inFlightRequests.get(cacheKey) !== callers;
  inFlightRequests.set(cacheKey, callers);
  release().then(
    (key) => {
      if (!isForgotten()) {
        inFlightRequests.delete(cacheKey);
        privateKeyCache.set(cacheKey, key);
      }
      // Every copy is made here: whoever gets one may wipe it before the next caller runs
      for (const caller of callers) caller.resolve(key.slice());
      key.fill(0);
    },
    (error) => {
      if (!isForgotten()) inFlightRequests.delete(cacheKey);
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
    const { decryptPrivateKey } = await import('./accountKeys'); // late, for its cipher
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
  // Read while the PIN is checked, which takes its time; it stays encrypted until then
  const reading = secureStorage.getItem(secretKeyOf(accountId));
  reading.catch(() => undefined); // a wrong PIN is told first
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
