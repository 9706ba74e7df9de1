import { type CrashingStores, crashingStores } from '~/tests/support/crashingStores';
import { keyOf, standardAccount } from '~/tests/support/storedAccounts';
import { AccountSecureStorage } from './AccountSecureStorage';

const PIN = '135791';
let stores: CrashingStores;

beforeEach(() => {
  jest.spyOn(console, 'error').mockReturnValue();
  stores = crashingStores();
});
afterEach(() => {
  AccountSecureStorage.clearPrivateKeyCache();
  jest.restoreAllMocks();
});

describe('accounts', () => {
  test('stores the key encrypted, with a new salt and IV each time, and the metadata of its account', async () => {
    const key = keyOf('a');
    await AccountSecureStorage.storeAccount(standardAccount('a'), key);
    const first = await AccountSecureStorage.readSecret('a');
    await AccountSecureStorage.storeAccount({ ...standardAccount('a'), label: 'Savings' }, key);
    const second = await AccountSecureStorage.readSecret('a');

    expect(key).toEqual(keyOf('a')); // not wiped
    const parts = [first, second].map((record) => record!.encryptedPrivateKey.split(':'));
    expect(parts[0]!.map((part) => part.length)).toEqual([64, 32, 172, 64]);
    parts[0]!.forEach((part, i) => expect(part).not.toBe(parts[1]![i]));
    expect(first!.authMethod).toBe('biometric'); // no PIN was set

    expect(await AccountSecureStorage.readMetadata('a')).toMatchObject({
      address: 'ADDRESS OF a',
      type: 'standard',
      publicData: { label: 'Savings', color: '#4ECDC4' },
    });
    expect(await AccountSecureStorage.getAllAccountIds()).toEqual(['a']);
  });

  test('storing an account without a key deletes its earlier key, also from a combined record', async () => {
    await AccountSecureStorage.storeAccount(standardAccount('a'), keyOf('a'));
    stores.secure.set(
      'zun_account_a',
      JSON.stringify({ accountId: 'a', encryptedPrivateKey: 'x' }),
    );
    await AccountSecureStorage.storeAccount(standardAccount('a'));
    expect(await AccountSecureStorage.readSecret('a')).toBeNull();
    expect(await AccountSecureStorage.readMetadata('a')).not.toBeNull();
  });

  test('a combined record of earlier versions is split when it is first read', async () => {
    await AccountSecureStorage.storePin(PIN);
    await AccountSecureStorage.storeAccount(standardAccount('a'), keyOf('a'));
    const { encryptedPrivateKey } = (await AccountSecureStorage.readSecret('a'))!;
    const metadata = await AccountSecureStorage.readMetadata('a');
    await AccountSecureStorage.deleteAccount('a');
    stores.secure.set('zun_account_a', JSON.stringify({ ...metadata, encryptedPrivateKey }));

    expect(await AccountSecureStorage.getPrivateKey('a', PIN)).toEqual(keyOf('a'));
    expect(stores.secure.has('zun_account_a')).toBe(false);
    expect(await AccountSecureStorage.getAllAccountIds()).toEqual(['a']);
    const { publicData } = metadata!;
    expect(await AccountSecureStorage.readMetadata('a')).toMatchObject({ publicData });
  });

  test('the account list moves out of the secure store', async () => {
    stores.secure.set('zun_account_list', '["a","b"]');
    expect(await AccountSecureStorage.getAllAccountIds()).toEqual(['a', 'b']);
    expect(stores.secure.size).toBe(0);
    expect(stores.wallet.get('zun_account_list')).toBe('["a","b"]');
  });

  test('an unreadable account list is an error, not an empty list', async () => {
    await AccountSecureStorage.storeAccount(standardAccount('a'), keyOf('a'));
    stores.makeUnreadable((key) => key === 'zun_account_list');
    await expect(AccountSecureStorage.getAllAccountIds()).rejects.toMatchObject({
      code: 'ACCOUNT_RETRIEVAL_ERROR',
    });
    await expect(AccountSecureStorage.storeAccount(standardAccount('b'))).rejects.toThrow(
      'Failed to store account: Failed to update account list: ',
    );
    stores.makeUnreadable(() => false);
    expect(await AccountSecureStorage.getAllAccountIds()).toEqual(['a']);
  });
});

describe('the PIN', () => {
  const storePin = (pin: string) => AccountSecureStorage.storePin(pin);
  const changePin = (from: string, to: string) => AccountSecureStorage.changePin(from, to);

  test.each<[string, () => Promise<void>, string]>([
    ['too short', () => storePin('12345'), 'Failed to store PIN: PIN must be 6 digits'],
    ['of other digits', () => storePin('١٢٣٤٥٦'), 'Failed to store PIN: PIN must be 6 digits'],
    [
      'changed from no PIN',
      () => changePin('1', PIN),
      'Failed to change PIN: Current PIN must be 6 digits',
    ],
    [
      'changed to no PIN',
      () => changePin(PIN, '12345x'),
      'Failed to change PIN: New PIN must be 6 digits',
    ],
    [
      'unchanged',
      () => changePin(PIN, PIN),
      'Failed to change PIN: New PIN must be different from current PIN',
    ],
    [
      'changed with a wrong current PIN',
      () => changePin('000000', '111111'),
      'Failed to change PIN: Current PIN is incorrect',
    ],
  ])('%s is refused', async (_, attempt, message) => {
    await storePin(PIN);
    await expect(attempt()).rejects.toThrow(message);
    expect(await AccountSecureStorage.verifyPin(PIN)).toBe(true);
  });

  test('reports neither "no PIN" nor a wrong PIN when it cannot be read', async () => {
    expect(await AccountSecureStorage.hasPin()).toBe(false);
    await storePin(PIN);
    stores.makeUnreadable((key) => key === 'zun_wallet_pin');
    await expect(AccountSecureStorage.hasPin()).rejects.toThrow('Failed to read the PIN');
    await expect(AccountSecureStorage.verifyPin(PIN)).rejects.toThrow('Failed to verify PIN');
    stores.makeUnreadable(() => false);
    expect(await AccountSecureStorage.hasPin()).toBe(true);
  });
});

describe('settings', () => {
  test.each([
    [undefined, 5],
    ['never', 'never'],
    ['15', 15],
    ['soon', 5],
    ['', 5],
    ['0', 5],
    ['1e12', 1440],
  ])('the stored PIN timeout "%s" is read as %s', async (text, timeout) => {
    if (text !== undefined) stores.wallet.set('zun_pin_timeout_setting', text);
    expect(await AccountSecureStorage.getPinTimeout()).toBe(timeout);
  });

  test('move from the secure store of earlier versions to the plain store', async () => {
    stores.secure.set('zun_biometric_enabled', 'true');
    stores.secure.set('zun_pin_timeout_setting', '10');
    expect(await AccountSecureStorage.isBiometricEnabled()).toBe(true);
    await AccountSecureStorage.setPinTimeout('never');
    expect(await AccountSecureStorage.getPinTimeout()).toBe('never');
    expect(stores.secure.size).toBe(0);
    expect(stores.wallet.get('zun_biometric_enabled')).toBe('true');
  });

  test('have the default values when they cannot be read', async () => {
    stores.makeUnreadable(() => true);
    expect(await AccountSecureStorage.isBiometricEnabled()).toBe(false);
    expect(await AccountSecureStorage.getPinTimeout()).toBe(5);
  });
});
