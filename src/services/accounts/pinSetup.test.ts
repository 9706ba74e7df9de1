/*
 * Tests when a PIN can be set without the old one, and that interrupted writes never open old keys
 * to a new PIN. Each test starts with one imported account and the PIN `OLD`, stored as if by an
 * earlier run. `stores` then makes reads fail, interrupts writes or loses the wallet record, and
 * the tests look at which PIN still opens the phrase.
 */
import { type CrashingStores, crashingStores } from '~/tests/support/crashingStores';
import { storeEarlierPin } from '~/tests/support/earlierPin';
import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import { SecureKeyManager } from '@/services/secure/SecureKeyManager';
import { MultiAccountWalletService as Accounts } from './MultiAccountWalletService';
import { hasActivePin, setUpPin } from './pinSetup';

const [OLD, NEW] = ['135791', '246802'];
/**
 * Must be the key under which the wallet record is really stored, or the tests would hide and
 * restore nothing.
 */
const RECORD = 'zun_wallet_metadata';
const { account: owner, mnemonic } = Accounts.generateWallet();
const other = Accounts.generateWallet();
let stores: CrashingStores;

/**
 * A failed read becomes a plain value, so that one comparison can cover both PINs.
 */
const phraseWith = (pin: string) =>
  SecureKeyManager.getMnemonic(owner.address, pin).catch(() => '');

beforeEach(async () => {
  for (const level of ['log', 'warn', 'error'] as const)
    jest.spyOn(console, level).mockReturnValue();
  // Must come before the import, so that the account is written to these stores.
  stores = crashingStores();
  await Accounts.importStandardAccount({ mnemonic });
  await storeEarlierPin(OLD);
});
afterEach(() => jest.restoreAllMocks());

test('setUpPin does not replace a PIN that protects keys', async () => {
  await expect(setUpPin(NEW)).rejects.toThrow('already has a wallet with a PIN');
  // An unreadable record must not be taken for a missing one, or the PIN would be replaced while
  // its keys still exist.
  stores.makeUnreadable((key) => key === RECORD);
  await expect(setUpPin(NEW)).rejects.toThrow('Could not read the wallet');
  // Readable again, to show that neither attempt has changed the PIN.
  stores.makeUnreadable(() => false);
  expect([await phraseWith(OLD), await phraseWith(NEW)]).toEqual([mnemonic, '']);
});

test('after the last key was deleted, setUpPin can set a new PIN', async () => {
  // With the only account gone, no key is left that the old PIN protects, which is the condition
  // for `setUpPin` to replace it.
  await Accounts.deleteAccount((await Accounts.getAllAccounts())[0]!.id);
  await setUpPin(NEW);
  expect(await AccountSecureStorage.verifyPin(NEW)).toBe(true);
});

test.each<[string, () => Promise<unknown>]>([
  ['a watch account', () => Accounts.addWatchAccount({ address: other.account.address })],
  ['a phrase', () => Accounts.importStandardAccount({ mnemonic: other.mnemonic })],
])('after the last account was deleted, adding %s does not require the old PIN', async (_, add) => {
  await Accounts.deleteAccount((await Accounts.getAllAccounts())[0]!.id);
  // The PIN is still stored here. It doesn't count because the wallet has no accounts and the PIN
  // is from an earlier run.
  expect(await hasActivePin(await Accounts.getCurrentWallet())).toBe(false);
  // The callback looks at the state after an interruption: a new account must never be found
  // together with an active old PIN, which the user may not know.
  await stores.interruptEachWrite(add, async () =>
    expect(await hasActivePin(await Accounts.getCurrentWallet())).toBe(false),
  );
  expect(await Accounts.getAllAccounts()).toHaveLength(1);
  // Adding the account has removed the old PIN, not just ignored it.
  expect(await AccountSecureStorage.hasPin()).toBe(false);
});

describe('while the wallet record is missing', () => {
  let record: string;
  beforeEach(() => {
    record = stores.wallet.get(RECORD)!;
    // Only the record is lost. The keys and the PIN stay stored, so putting the text back restores
    // the wallet.
    stores.wallet.delete(RECORD);
  });

  test('its PIN is not active, but is active again when the record returns', async () => {
    expect(await hasActivePin(await Accounts.getCurrentWallet())).toBe(false);
    stores.wallet.set(RECORD, record);
    expect(await hasActivePin(await Accounts.getCurrentWallet())).toBe(true);
    expect(await phraseWith(OLD)).toBe(mnemonic);
  });

  test.each<[string, () => Promise<unknown>]>([
    ['a set-up', () => setUpPin(NEW)],
    ['a first watch account', () => Accounts.addWatchAccount({ address: other.account.address })],
    ['a first import', () => Accounts.importStandardAccount({ mnemonic: other.mnemonic })],
  ])(
    '%s never leaves the old keys without the old PIN, even if it is interrupted',
    async (_, operation) => {
      await stores.interruptEachWrite(operation, async () => {
        const hasOldPin = await AccountSecureStorage.verifyPin(OLD);
        // Once a new wallet exists, the old PIN must already be gone, so it has to be deleted
        // before the record is written.
        if (await Accounts.getCurrentWallet()) expect(hasOldPin).toBe(false);
        // The worst case: the old record returns after the interruption. If the old PIN is gone, a
        // new one is stored, and even that must not open the old phrase.
        stores.wallet.set(RECORD, record);
        if (!hasOldPin) await AccountSecureStorage.storePin(NEW);
        expect(await phraseWith(NEW)).toBe('');
      });
      // The uninterrupted operation must have ended the old PIN as well.
      expect(await AccountSecureStorage.verifyPin(OLD)).toBe(false);
    },
  );
});
