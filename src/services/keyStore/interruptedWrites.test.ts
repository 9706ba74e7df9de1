/*
 * Interrupts operations of `AccountSecureStorage` at their writes and checks that the keys stay
 * readable and exactly one PIN is valid. The hook before each test fills new stores with a PIN and
 * the accounts `a` and `b`. Most tests then hand `interruptEachWrite` an operation, a check of
 * what it left behind, and `restart`. The check receives the `kind` of the interruption and the
 * `error`, if any, with which the operation ended. The last test interrupts nothing and runs
 * operations concurrently instead.
 */
import { type CrashingStores, crashingStores } from '~/tests/support/crashingStores';
import fixture from '~/tests/fixtures/storedSecrets.json';
import { keyOf, standardAccount as account } from '~/tests/support/storedAccounts';
import { AccountSecureStorage } from './AccountSecureStorage';

const { pin } = fixture;
const NEW_PIN = '135791';
/**
 * Cached keys live in module memory, not in the stores. Unless they are dropped, `getPrivateKey`
 * could return a key whose stored record has become unreadable.
 */
const restart = () => AccountSecureStorage.clearPrivateKeyCache();

let stores: CrashingStores;

/** Returns the valid PIN, and checks that every key can be decrypted with it. */
async function findValidPin(ids = ['a', 'b']): Promise<string> {
  const valid = [];
  for (const candidate of [pin, NEW_PIN]) {
    if (await AccountSecureStorage.verifyPin(candidate)) valid.push(candidate);
  }
  // Two valid PINs fail here just like none: the first means that the old PIN still opens the
  // wallet, the second that the user is locked out.
  expect(valid).toHaveLength(1);
  for (const id of ids) {
    expect(await AccountSecureStorage.getPrivateKey(id, valid[0])).toEqual(keyOf(id));
  }
  return valid[0]!;
}

beforeEach(async () => {
  jest.spyOn(console, 'warn').mockReturnValue();
  stores = crashingStores();
  await AccountSecureStorage.storePin(pin);
  await AccountSecureStorage.storeAccount(account('a'), keyOf('a'));
  await AccountSecureStorage.storeAccount(account('b'), keyOf('b'));
});
afterEach(() => {
  restart();
  jest.restoreAllMocks();
});

test('wherever a change of the PIN is interrupted, exactly one PIN is valid, for all keys', async () => {
  await stores.interruptEachWrite(
    () => AccountSecureStorage.changePin(pin, NEW_PIN),
    async ({ kind, error }) => {
      const validPin = await findValidPin();
      // After a failed write the caller learns the outcome, so it must match the stores: an error
      // means the old PIN, success the new one. After a stop either PIN will do.
      if (kind === 'fail') expect(validPin).toBe(error ? pin : NEW_PIN);
    },
    { restart },
  );
  expect(await findValidPin()).toBe(NEW_PIN);
});

test('keys that were encrypted with the old PIN survive its change, even if it is interrupted', async () => {
  // Earlier versions encrypted keys with the PIN itself
  const fixtureKey = Uint8Array.from(Buffer.from(fixture.secretKey, 'hex'));
  // The password of such a key is a hash of the PIN and the device ID, so the fixture's key can be
  // decrypted only together with the fixture's ID.
  stores.secure.set('zun_device_id', fixture.deviceId);
  const { encryptedKeys } = fixture;
  for (const id of ['a', 'b']) {
    const record = {
      accountId: id,
      encryptedPrivateKey: encryptedKeys.pinBound,
      authMethod: 'pin',
    };
    stores.secure.set(`zun_account_secret_${id}`, JSON.stringify(record));
  }

  // An interruption may leave `a` re-encrypted and `b` not. The old PIN must still open both,
  // which works because decryption tries the installation password before the one made from the
  // PIN.
  await stores.interruptEachWrite(
    () => AccountSecureStorage.changePin(pin, NEW_PIN),
    async ({ kind, error }) => {
      const isChanged = await AccountSecureStorage.verifyPin(NEW_PIN);
      if (kind === 'fail') expect(isChanged).toBe(!error);
      for (const id of ['a', 'b']) {
        const key = await AccountSecureStorage.getPrivateKey(id, isChanged ? NEW_PIN : pin);
        expect(key).toEqual(fixtureKey);
      }
    },
    { restart },
  );
});

test('an interrupted migration of a combined record never restores a key encrypted with an old PIN', async () => {
  const fixtureKey = Uint8Array.from(Buffer.from(fixture.secretKey, 'hex'));
  const { accountId, ...metadata } = (await AccountSecureStorage.readMetadata('a'))!;
  const combined = { accountId, ...metadata, encryptedPrivateKey: fixture.encryptedKeys.pinBound };
  // Removes the separate records, so that the combined one written below is the only source of the
  // key. This also takes `a` off the account list, which is therefore written again.
  await AccountSecureStorage.deleteAccount('a');
  stores.secure.set('zun_device_id', fixture.deviceId);
  stores.secure.set('zun_account_a', JSON.stringify(combined));
  stores.wallet.set('zun_account_list', '["a","b"]');

  await stores.interruptEachWrite(
    () => AccountSecureStorage.readSecret('a'),
    async () => {
      await AccountSecureStorage.changePin(pin, NEW_PIN);
      // Gives a half-finished migration the chance to go on after the PIN has changed. If it
      // copied the leftover combined record over the re-encrypted key, that key would need the old
      // PIN again and the next line would fail.
      await AccountSecureStorage.readMetadata('a');
      expect(await AccountSecureStorage.getPrivateKey('a', NEW_PIN)).toEqual(fixtureKey);
    },
    { restart },
  );
});

test('interrupted storing of an account leaves the others intact and can be repeated', async () => {
  await stores.interruptEachWrite(
    () => AccountSecureStorage.storeAccount(account('c'), keyOf('c')),
    async () => {
      await findValidPin();
      await AccountSecureStorage.storeAccount(account('c'), keyOf('c'));
      await findValidPin(['a', 'b', 'c']);
    },
    { restart },
  );
});

test('an interrupted deletion can be repeated until all records are deleted', async () => {
  await stores.interruptEachWrite(
    () => AccountSecureStorage.deleteAccount('a'),
    async ({ kind, error }) => {
      await findValidPin(['b']);
      // An operation that ended without an error despite a failed write is not repeated, so it
      // must have deleted everything already.
      if (kind === 'stop' || error) await AccountSecureStorage.deleteAccount('a');
      expect(await AccountSecureStorage.getAllAccountIds()).toEqual(['b']);
      expect(await AccountSecureStorage.readSecret('a')).toBeNull();
      expect(await AccountSecureStorage.readMetadata('a')).toBeNull();
    },
    { restart },
  );
});

test('an interrupted clearAll can be repeated until all stores are empty', async () => {
  stores.secure.set('zun_account_list', '["a"]'); // an earlier version's, which could not be deleted
  await stores.interruptEachWrite(
    () => AccountSecureStorage.clearAll(),
    async ({ kind, error }) => {
      if (kind === 'stop' || error) await AccountSecureStorage.clearAll();
      expect([...stores.wallet.keys(), ...stores.secure.keys()]).toEqual([]);
    },
    { restart },
  );
});

test('concurrent operations lose no data', async () => {
  // Also removes the installation password that the hook's accounts created. Were two of the
  // encryptions below each to create one, keys encrypted with the overwritten password would be
  // lost.
  stores.secure.clear();
  stores.wallet.clear();
  const ids = ['a', 'b', 'c', 'd'];
  // The first of these encryptions creates the installation password
  await Promise.all([
    AccountSecureStorage.storePin(pin),
    ...ids.map((id) => AccountSecureStorage.storeAccount(account(id), keyOf(id))),
  ]);
  // The request for `b` uses the old PIN and comes before the change. If the change overtook it,
  // it would be rejected with "Invalid PIN" and fail the test.
  await Promise.all([
    AccountSecureStorage.getPrivateKey('b', pin),
    AccountSecureStorage.changePin(pin, NEW_PIN),
    AccountSecureStorage.deleteAccount('a'),
    AccountSecureStorage.storeAccount(account('e'), keyOf('e')),
  ]);
  expect(await findValidPin(['b', 'c', 'd', 'e'])).toBe(NEW_PIN);
  // A lost update of the list would show here, as a missing `e` or a returned `a`.
  expect(await AccountSecureStorage.getAllAccountIds()).toEqual(['b', 'c', 'd', 'e']);
});
