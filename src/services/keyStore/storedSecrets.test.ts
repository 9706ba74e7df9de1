import { type CrashingStores, crashingStores } from '~/tests/support/crashingStores';
import fixture from '~/tests/fixtures/storedSecrets.json';
import { deviceId } from '@/platform/adapters';
import { AccountSecureStorage } from './AccountSecureStorage';

// The test data has the formats of installed wallets, and was created with other cryptographic libraries

const { pin, pinSalt, pinHashes, encryptedKeys } = fixture;
const currentRecord = { hash: pinHashes[8000], iterations: 8000, salt: pinSalt };
let stores: CrashingStores;

/** The app reads it only once. */
async function setDeviceId(id: string) {
  await deviceId.deleteDeviceId();
  stores.secure.set('zun_device_id', id);
}

beforeEach(async () => {
  stores = crashingStores();
  await setDeviceId(fixture.deviceId);
  stores.secure.set('zun_account_kek', fixture.installationKey);
  stores.secure.set('zun_wallet_pin', JSON.stringify(currentRecord));
});
afterEach(() => {
  AccountSecureStorage.clearPrivateKeyCache();
  jest.restoreAllMocks();
});

const storeEncryptedKey = (encryptedPrivateKey: string) =>
  stores.secure.set(
    'zun_account_secret_a',
    JSON.stringify({ accountId: 'a', encryptedPrivateKey, authMethod: 'pin' }),
  );
const readEncryptedKey = (): string =>
  JSON.parse(stores.secure.get('zun_account_secret_a')!).encryptedPrivateKey;
const release = async () =>
  Buffer.from(await AccountSecureStorage.getPrivateKey('a', pin)).toString('hex');

describe('a stored key', () => {
  test.each([
    ['encrypted with the installation password', encryptedKeys.installation],
    ['whose counter wraps within its last 32 bits', encryptedKeys.counterWraps],
  ])('%s is decrypted and not changed', async (_, encryptedKey) => {
    storeEncryptedKey(encryptedKey);
    expect(await release()).toBe(fixture.secretKey);
    expect(readEncryptedKey()).toBe(encryptedKey);
  });

  test.each([
    ['encrypted with the device id', encryptedKeys.deviceBound],
    ['encrypted with the PIN', encryptedKeys.pinBound],
  ])('%s is decrypted and re-encrypted once', async (_, encryptedKey) => {
    storeEncryptedKey(encryptedKey);
    expect(await release()).toBe(fixture.secretKey);

    const reencrypted = readEncryptedKey();
    expect(reencrypted.split(':')[0]).not.toBe(encryptedKey.split(':')[0]);
    await setDeviceId('another phone');
    AccountSecureStorage.clearPrivateKeyCache();
    expect(await release()).toBe(fixture.secretKey);
    expect(readEncryptedKey()).toBe(reencrypted);
  });

  test('that was modified is rejected', async () => {
    const [salt, iv, ciphertext, mac] = encryptedKeys.installation.split(':');
    storeEncryptedKey([salt, iv, ciphertext!.replace(/^./, '0'), mac].join(':'));
    await expect(release()).rejects.toThrow(
      'Failed to decrypt private key: Data integrity verification failed',
    );
    storeEncryptedKey([salt, iv, ciphertext].join(':'));
    await expect(release()).rejects.toThrow(
      'Failed to decrypt private key: Invalid encrypted data format',
    );
  });
});

test.each([
  ['salt', encryptedKeys.installation.replace(/^../, 'zz')],
  ['IV', encryptedKeys.installation.replace(/:../, ':')],
  ['format', 'damaged'],
])(
  'a stored key with a damaged %s does not prevent a change of the PIN',
  async (_, encryptedKey) => {
    jest.spyOn(console, 'warn').mockReturnValue();
    storeEncryptedKey(encryptedKey);
    stores.wallet.set('zun_account_list', '["a"]');
    await AccountSecureStorage.changePin(pin, '135791');
    expect(await AccountSecureStorage.verifyPin('135791')).toBe(true);
    expect(readEncryptedKey()).toBe(encryptedKey);
  },
);

test.each([
  ['the installation password', encryptedKeys.installation],
  ['the device id', encryptedKeys.deviceBound],
  ['the PIN', encryptedKeys.pinBound],
])(
  'after a reset, an unlisted key encrypted with %s cannot be decrypted any more',
  async (_, encryptedKey) => {
    storeEncryptedKey(encryptedKey);
    await AccountSecureStorage.clearAll();
    expect(stores.secure.has('zun_account_secret_a')).toBe(true);
    await AccountSecureStorage.storePin(pin);
    await expect(release()).rejects.toThrow('Failed to decrypt private key');
  },
);

describe('a stored PIN', () => {
  const upgraded = JSON.stringify(currentRecord);
  const withoutSalt = (iterations: 1000 | 8000) =>
    JSON.stringify({ hash: pinHashes[iterations], iterations });

  test.each([
    ['in the current format', upgraded, upgraded],
    ['with a separate salt', withoutSalt(8000), withoutSalt(8000)],
    ['with fewer iterations', withoutSalt(1000), upgraded],
    ['stored only as a hash', pinHashes[8000], pinHashes[8000]],
    ['stored only as a hash with fewer iterations', pinHashes[1000], upgraded],
  ])('%s is accepted', async (_, stored, afterwards) => {
    stores.secure.set('zun_wallet_salt', pinSalt);
    stores.secure.set('zun_wallet_pin', stored);

    expect(await AccountSecureStorage.verifyPin('024681')).toBe(false);
    expect(stores.secure.get('zun_wallet_pin')).toBe(stored);
    expect(await AccountSecureStorage.verifyPin(pin)).toBe(true);
    expect(stores.secure.get('zun_wallet_pin')).toBe(afterwards);
    expect(await AccountSecureStorage.verifyPin(pin)).toBe(true);
  });

  test.each([undefined, 'damaged'])('with the salt %s is never accepted', async (salt) => {
    stores.secure.set('zun_wallet_pin', withoutSalt(8000));
    if (salt) stores.secure.set('zun_wallet_salt', salt);
    expect(await AccountSecureStorage.hasPin()).toBe(true);
    expect(await AccountSecureStorage.verifyPin(pin)).toBe(false);
  });

  test('is moved out of the plain store when it is first read', async () => {
    stores.secure.clear();
    stores.wallet.set('zun_wallet_pin', withoutSalt(8000));
    stores.wallet.set('zun_wallet_salt', pinSalt);
    expect(await AccountSecureStorage.verifyPin(pin)).toBe(true);
    expect([...stores.wallet.keys()]).toEqual([]);
    expect(stores.secure.get('zun_wallet_pin')).toBe(withoutSalt(8000));
  });
});
