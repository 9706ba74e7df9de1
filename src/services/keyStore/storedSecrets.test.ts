import { type CrashingStores, crashingStores } from '~/tests/support/crashingStores';
import fixture from '~/tests/fixtures/storedSecrets.json';
import { AccountSecureStorage } from './AccountSecureStorage';

// Texts as installed wallets hold them, made with other cryptography than ours

const { pin, pinSalt, pinHashes, keyTexts } = fixture;
const currentRecord = { hash: pinHashes[8000], iterations: 8000, salt: pinSalt };
let stores: CrashingStores;

beforeEach(() => {
  stores = crashingStores();
  stores.secure.set('zun_device_id', fixture.deviceId);
  stores.secure.set('zun_account_kek', fixture.installationKey);
  stores.secure.set('zun_wallet_pin', JSON.stringify(currentRecord));
});
afterEach(() => {
  AccountSecureStorage.clearPrivateKeyCache();
  jest.restoreAllMocks();
});

const storeKeyText = (encryptedPrivateKey: string) =>
  stores.secure.set(
    'zun_account_secret_a',
    JSON.stringify({ accountId: 'a', encryptedPrivateKey, authMethod: 'pin' }),
  );
const storedKeyText = (): string =>
  JSON.parse(stores.secure.get('zun_account_secret_a')!).encryptedPrivateKey;
const release = async () =>
  Buffer.from(await AccountSecureStorage.getPrivateKey('a', pin)).toString('hex');

describe('a stored key', () => {
  test.each([
    ['under the installation key', keyTexts.installation],
    ['whose counter wraps within its last 32 bits', keyTexts.counterWraps],
  ])('%s opens and stays as it is', async (_, keyText) => {
    storeKeyText(keyText);
    expect(await release()).toBe(fixture.secretKey);
    expect(storedKeyText()).toBe(keyText);
  });

  test.each([
    ['bound to the device', keyTexts.deviceBound],
    ['bound to the PIN', keyTexts.pinBound],
  ])('%s opens and is converted, once', async (_, keyText) => {
    storeKeyText(keyText);
    expect(await release()).toBe(fixture.secretKey);

    const converted = storedKeyText();
    expect(converted.split(':')[0]).not.toBe(keyText.split(':')[0]);
    stores.secure.set('zun_device_id', 'another phone');
    AccountSecureStorage.clearPrivateKeyCache();
    expect(await release()).toBe(fixture.secretKey);
    expect(storedKeyText()).toBe(converted);
  });

  test('that was altered does not open', async () => {
    const [salt, iv, ciphertext, mac] = keyTexts.installation.split(':');
    storeKeyText([salt, iv, ciphertext!.replace(/^./, '0'), mac].join(':'));
    await expect(release()).rejects.toThrow(
      'Failed to decrypt private key: Data integrity verification failed',
    );
    storeKeyText([salt, iv, ciphertext].join(':'));
    await expect(release()).rejects.toThrow(
      'Failed to decrypt private key: Invalid encrypted data format',
    );
  });
});

test.each([
  ['its salt', keyTexts.installation.replace(/^../, 'zz')],
  ['its IV', keyTexts.installation.replace(/:../, ':')],
  ['everything', 'damaged'],
])('a key text that lost %s does not stand in the way of a new PIN', async (_, keyText) => {
  jest.spyOn(console, 'warn').mockReturnValue();
  storeKeyText(keyText);
  stores.wallet.set('zun_account_list', '["a"]');
  await AccountSecureStorage.changePin(pin, '135791');
  expect(await AccountSecureStorage.verifyPin('135791')).toBe(true);
  expect(storedKeyText()).toBe(keyText);
});

test.each([
  ['under the installation key', keyTexts.installation],
  ['bound to the device', keyTexts.deviceBound],
  ['bound to the PIN', keyTexts.pinBound],
])('a key %s that no list names any more opens for nobody after a reset', async (_, keyText) => {
  storeKeyText(keyText);
  await AccountSecureStorage.clearAll();
  expect(stores.secure.has('zun_account_secret_a')).toBe(true);
  await AccountSecureStorage.storePin(pin);
  await expect(release()).rejects.toThrow('Failed to decrypt private key');
});

describe('a stored PIN', () => {
  const upgraded = JSON.stringify(currentRecord);
  const withoutSalt = (iterations: 1000 | 8000) =>
    JSON.stringify({ hash: pinHashes[iterations], iterations });

  test.each([
    ['of today', upgraded, upgraded],
    ['whose salt stands apart', withoutSalt(8000), withoutSalt(8000)],
    ['of fewer iterations', withoutSalt(1000), upgraded],
    ['as a bare hash', pinHashes[8000], pinHashes[8000]],
    ['as a bare hash of fewer iterations', pinHashes[1000], upgraded],
  ])('%s opens the wallet', async (_, stored, afterwards) => {
    stores.secure.set('zun_wallet_salt', pinSalt);
    stores.secure.set('zun_wallet_pin', stored);

    expect(await AccountSecureStorage.verifyPin('024681')).toBe(false);
    expect(stores.secure.get('zun_wallet_pin')).toBe(stored);
    expect(await AccountSecureStorage.verifyPin(pin)).toBe(true);
    expect(stores.secure.get('zun_wallet_pin')).toBe(afterwards);
    expect(await AccountSecureStorage.verifyPin(pin)).toBe(true);
  });

  test.each([undefined, 'damaged'])('whose salt is %s opens for nobody', async (salt) => {
    stores.secure.set('zun_wallet_pin', withoutSalt(8000));
    if (salt) stores.secure.set('zun_wallet_salt', salt);
    expect(await AccountSecureStorage.hasPin()).toBe(true);
    expect(await AccountSecureStorage.verifyPin(pin)).toBe(false);
  });

  test('is moved out of the plain store by the first look at it', async () => {
    stores.secure.clear();
    stores.wallet.set('zun_wallet_pin', withoutSalt(8000));
    stores.wallet.set('zun_wallet_salt', pinSalt);
    expect(await AccountSecureStorage.verifyPin(pin)).toBe(true);
    expect([...stores.wallet.keys()]).toEqual([]);
    expect(stores.secure.get('zun_wallet_pin')).toBe(withoutSalt(8000));
  });
});
