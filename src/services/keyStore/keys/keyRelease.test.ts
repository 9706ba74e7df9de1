/*
 * Checks when `getPrivateKey` hands out a key, how long the key stays cached, and which error a
 * refusal causes. Each test starts with a stored PIN and the account `a`; the cache is module
 * state, so it is cleared afterwards. Several tests spy on `pbkdf2Sha256`, which runs both for
 * checking a PIN and for decrypting a key: no call means that the key came from the cache.
 */
import { type CrashingStores, crashingStores } from '~/tests/support/crashingStores';
import { keyOf, standardAccount } from '~/tests/support/storedAccounts';
import * as kdf from '@/platform/crypto/kdf';
import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import { PrivateKeyCache } from './privateKeyCache';

const PIN = '135791';
const { getPrivateKey } = AccountSecureStorage;
let stores: CrashingStores;

beforeEach(async () => {
  jest.spyOn(console, 'warn').mockReturnValue();
  stores = crashingStores();
  await AccountSecureStorage.storePin(PIN);
  await AccountSecureStorage.storeAccount(standardAccount('a'), keyOf('a'));
});
afterEach(() => {
  AccountSecureStorage.clearPrivateKeyCache();
  globalThis.ZUN_FINGERPRINT = undefined;
  jest.useRealTimers();
  jest.restoreAllMocks();
});

test('a wrong PIN is rejected, and the right one still works', async () => {
  await expect(getPrivateKey('a', '000000')).rejects.toMatchObject({
    message: 'Invalid PIN',
    code: 'AUTHENTICATION_REQUIRED',
  });
  expect(await getPrivateKey('a', PIN)).toEqual(keyOf('a'));
});

test('without a PIN a biometric prompt is needed, if biometrics are enabled', async () => {
  let recognised = false;
  const prompts: string[] = [];
  globalThis.ZUN_FINGERPRINT = (prompt) => {
    prompts.push(prompt);
    return recognised;
  };
  // With biometrics disabled the request is refused before the protected item is read, so no
  // prompt appears.
  await expect(getPrivateKey('a')).rejects.toThrow('PIN required to access private key');
  expect(prompts).toEqual([]);

  await AccountSecureStorage.setBiometricEnabled(true);
  await expect(getPrivateKey('a')).rejects.toThrow(
    'Biometric authentication failed or was cancelled',
  );
  recognised = true;
  // The refusal above was not cached, so this request prompts again. That makes two prompts in
  // all.
  expect(await getPrivateKey('a')).toEqual(keyOf('a'));
  expect(prompts).toEqual(Array(2).fill('Authenticate to access private key'));
});

test('concurrent requests share one decryption, and each gets its own copy', async () => {
  const derive = jest.spyOn(kdf, 'pbkdf2Sha256');
  // The first caller wipes its key and clears the cache as soon as it is served. If the callers
  // shared one array, the other two would receive zeros.
  const wipedAtOnce = getPrivateKey('a', PIN).then((key) => {
    const copy = key.slice();
    key.fill(0);
    AccountSecureStorage.clearPrivateKeyCache();
    return copy;
  });
  const keys = await Promise.all([wipedAtOnce, getPrivateKey('a', PIN), getPrivateKey('a', PIN)]);
  expect(keys).toEqual([keyOf('a'), keyOf('a'), keyOf('a')]);
  expect(derive).toHaveBeenCalledTimes(2); // for the PIN and for the key
});

test('derived encryption keys are wiped after use', async () => {
  const derive = jest.spyOn(kdf, 'pbkdf2Sha256');
  await AccountSecureStorage.storeAccount(standardAccount('b'), keyOf('b'));
  await getPrivateKey('b', PIN);
  // The spy's results are the very arrays that the code used, so they show the wiping. The calls
  // are, in order, encrypting `b`, checking the PIN and decrypting `b`; the second is skipped.
  const [encrypting, , decrypting] = await Promise.all(derive.mock.results.map((r) => r.value));
  expect([encrypting, decrypting]).toEqual([new Uint8Array(32), new Uint8Array(32)]);
});

test('a key is cached for its credential for less than a minute', async () => {
  const derive = jest.spyOn(kdf, 'pbkdf2Sha256');
  // Tells whether a request had to derive anything, that is, was not served from the cache. A
  // wrong PIN also counts, as checking it takes a derivation.
  const releases = async (...credential: [string?]) => {
    derive.mockClear();
    const key = await getPrivateKey('a', ...credential).catch(() => undefined);
    key?.fill(0); // must not wipe the cached copy
    return derive.mock.calls.length > 0;
  };
  const now = jest.spyOn(Date, 'now').mockReturnValue(1_000_000);
  expect(await releases(PIN)).toBe(true);
  expect(await releases(PIN)).toBe(false);
  expect(await getPrivateKey('a', PIN)).toEqual(keyOf('a'));
  // The PIN is part of the cache key, so neither a wrong PIN nor a missing one finds the key
  // cached for the right PIN.
  expect(await releases('000000')).toBe(true);
  await expect(getPrivateKey('a')).rejects.toThrow('PIN required');

  // The key was cached at 1,000,000, so it is 59,999 ms old and still valid.
  now.mockReturnValue(1_059_999);
  expect(await releases(PIN)).toBe(false);
  // The time is now before the moment of caching. Such an entry must not count as fresh, or
  // setting the clock back would prolong its life.
  now.mockReturnValue(900_000); // the clock was set back
  expect(await releases(PIN)).toBe(true);
  // The previous request cached the key anew at 900,000, so it is now 160,000 ms old.
  now.mockReturnValue(1_060_000);
  expect(await releases(PIN)).toBe(true);

  AccountSecureStorage.clearPrivateKeyCache();
  expect(await releases(PIN)).toBe(true);
});

test('a cached key is wiped after a minute, even if the cache is not used again', () => {
  jest.useFakeTimers();
  const keys = new PrivateKeyCache();
  keys.set('a', keyOf('a'));
  // Spying on the prototype catches the wiping of whichever array the cache holds. It starts after
  // `set`, so that only later calls count.
  const wipe = jest.spyOn(Uint8Array.prototype, 'fill');
  jest.advanceTimersByTime(59_999);
  expect(wipe).not.toHaveBeenCalled();
  jest.advanceTimersByTime(1);
  expect(wipe).toHaveBeenCalledWith(0);
});

test('after a change of the PIN, the old one is rejected even for a cached key', async () => {
  // Puts the key in the cache under the old PIN. As the cache is consulted before any PIN is
  // checked, the old PIN would still work below if the change left this entry in place.
  await getPrivateKey('a', PIN);
  await AccountSecureStorage.changePin(PIN, '246802');
  await expect(getPrivateKey('a', PIN)).rejects.toThrow('Invalid PIN');
});

test('an account without a key and an unknown account cause different errors', async () => {
  const { mnemonic, hasBackup, ...common } = standardAccount('w');
  await AccountSecureStorage.storeAccount({ ...common, type: 'watch', source: 'manual_import' });
  await expect(getPrivateKey('w', PIN)).rejects.toMatchObject({
    message: 'Private key not available for this account',
    code: 'ACCOUNT_STORAGE_ERROR',
  });
  // Neither account has a secret record. What separates the errors is the metadata, which exists
  // for `w` but not for `x`.
  await expect(getPrivateKey('x', PIN)).rejects.toMatchObject({ code: 'ACCOUNT_NOT_FOUND' });
});

test('an unreadable key is not reported as missing', async () => {
  stores.makeUnreadable((key) => key.startsWith('zun_account_secret_'));
  await expect(getPrivateKey('a', PIN)).rejects.toThrow('Failed to access private key with PIN');
  await expect(AccountSecureStorage.readSecret('a')).rejects.toThrow();
  // Here the PIN check itself fails, so it is unknown whether the PIN is right. The error must
  // therefore be a retrieval error, not "Invalid PIN".
  stores.makeUnreadable((key) => key === 'zun_wallet_pin');
  await expect(getPrivateKey('a', PIN)).rejects.toMatchObject({ code: 'ACCOUNT_RETRIEVAL_ERROR' });
});
