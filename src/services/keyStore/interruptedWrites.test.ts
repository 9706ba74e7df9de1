import { type CrashingStores, crashingStores } from '~/tests/support/crashingStores';
import fixture from '~/tests/fixtures/storedSecrets.json';
import { keyOf, standardAccount as account } from '~/tests/support/storedAccounts';
import { AccountSecureStorage } from './AccountSecureStorage';

const { pin } = fixture;
const NEW_PIN = '135791';
const restart = () => AccountSecureStorage.clearPrivateKeyCache();

let stores: CrashingStores;

/** The PIN that opens the wallet; every key has to open with it. */
async function pinInForce(ids = ['a', 'b']): Promise<string> {
  const opening = [];
  for (const candidate of [pin, NEW_PIN]) {
    if (await AccountSecureStorage.verifyPin(candidate)) opening.push(candidate);
  }
  expect(opening).toHaveLength(1);
  for (const id of ids) {
    expect(await AccountSecureStorage.getPrivateKey(id, opening[0])).toEqual(keyOf(id));
  }
  return opening[0]!;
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

test('whenever a change of the PIN ends early, one PIN opens the wallet and every key', async () => {
  await stores.interruptEachWrite(
    () => AccountSecureStorage.changePin(pin, NEW_PIN),
    async ({ kind, error }) => {
      const inForce = await pinInForce();
      if (kind === 'fail') expect(inForce).toBe(error ? pin : NEW_PIN);
    },
    { restart },
  );
  expect(await pinInForce()).toBe(NEW_PIN);
});

test('keys that hang on the old PIN outlive its change, however it ends', async () => {
  // Earlier versions encrypted keys with the PIN itself
  const fixtureKey = Uint8Array.from(Buffer.from(fixture.secretKey, 'hex'));
  stores.secure.set('zun_device_id', fixture.deviceId);
  const { keyTexts } = fixture;
  for (const id of ['a', 'b']) {
    const record = { accountId: id, encryptedPrivateKey: keyTexts.pinBound, authMethod: 'pin' };
    stores.secure.set(`zun_account_secret_${id}`, JSON.stringify(record));
  }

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

test('the combined record of an earlier version, however its split ends, never brings back an older key text', async () => {
  const fixtureKey = Uint8Array.from(Buffer.from(fixture.secretKey, 'hex'));
  const { accountId, ...metadata } = (await AccountSecureStorage.readMetadata('a'))!;
  const combined = { accountId, ...metadata, encryptedPrivateKey: fixture.keyTexts.pinBound };
  await AccountSecureStorage.deleteAccount('a');
  stores.secure.set('zun_device_id', fixture.deviceId);
  stores.secure.set('zun_account_a', JSON.stringify(combined));
  stores.wallet.set('zun_account_list', '["a","b"]');

  await stores.interruptEachWrite(
    () => AccountSecureStorage.readSecret('a'),
    async () => {
      await AccountSecureStorage.changePin(pin, NEW_PIN);
      await AccountSecureStorage.readMetadata('a');
      expect(await AccountSecureStorage.getPrivateKey('a', NEW_PIN)).toEqual(fixtureKey);
    },
    { restart },
  );
});

test('an account that could not be stored completely leaves the others and can be stored again', async () => {
  await stores.interruptEachWrite(
    () => AccountSecureStorage.storeAccount(account('c'), keyOf('c')),
    async () => {
      await pinInForce();
      await AccountSecureStorage.storeAccount(account('c'), keyOf('c'));
      await pinInForce(['a', 'b', 'c']);
    },
    { restart },
  );
});

test('a deletion that ended early can be repeated until nothing is left', async () => {
  await stores.interruptEachWrite(
    () => AccountSecureStorage.deleteAccount('a'),
    async ({ kind, error }) => {
      await pinInForce(['b']);
      if (kind === 'stop' || error) await AccountSecureStorage.deleteAccount('a');
      expect(await AccountSecureStorage.getAllAccountIds()).toEqual(['b']);
      expect(await AccountSecureStorage.readSecret('a')).toBeNull();
      expect(await AccountSecureStorage.readMetadata('a')).toBeNull();
    },
    { restart },
  );
});

test('clearing everything can be repeated until nothing is left', async () => {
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

test('operations at the same time lose nothing', async () => {
  stores.secure.clear();
  stores.wallet.clear();
  const ids = ['a', 'b', 'c', 'd'];
  // The installation key is created by the first of these encryptions
  await Promise.all([
    AccountSecureStorage.storePin(pin),
    ...ids.map((id) => AccountSecureStorage.storeAccount(account(id), keyOf(id))),
  ]);
  await Promise.all([
    AccountSecureStorage.getPrivateKey('b', pin),
    AccountSecureStorage.changePin(pin, NEW_PIN),
    AccountSecureStorage.deleteAccount('a'),
    AccountSecureStorage.storeAccount(account('e'), keyOf('e')),
  ]);
  expect(await pinInForce(['b', 'c', 'd', 'e'])).toBe(NEW_PIN);
  expect(await AccountSecureStorage.getAllAccountIds()).toEqual(['b', 'c', 'd', 'e']);
});
