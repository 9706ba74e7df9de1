/*
 * These tests import keys from recovery phrases and private keys, first through the plain
 * conversions and then into wallets that may already know the address. One key pair is generated
 * when the module loads and shared as phrase, hex string and address, while the stores are new for
 * each test. Later tests make the record and the stored key disagree, by clearing the secure store
 * or editing the record, and import the same phrase again. Two of them interrupt the import at its
 * writes and check that no key is lost or left over.
 */
import { bytesToHex } from '@noble/hashes/utils.js';
import { mnemonicToSecretKey } from 'algosdk';

import { type CrashingStores, crashingStores } from '~/tests/support/crashingStores';
import { SecureKeyManager } from '@/services/secure/SecureKeyManager';
import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import {
  AccountExistsError,
  InvalidAddressError,
  InvalidMnemonicError,
} from '@/services/model/errors';
import { hasOwnKey, rekeyedAccount } from '@/services/model/ownAccount';
import type { RekeyInfo } from '@/services/network/types';
import { RekeyManager } from '@/services/accounts/rekeyManager';
import { MultiAccountWalletService as Accounts } from '@/services/accounts/MultiAccountWalletService';

const { mnemonic, account: owner } = Accounts.generateWallet();
/**
 * algosdk derives the address independently, so comparing it with `owner` checks the wallet's own
 * derivation. `sk` has 64 bytes, the seed followed by the public key, which makes 128 hex digits.
 */
const { addr, sk } = mnemonicToSecretKey(mnemonic);
const address = addr.toString();
const hex = bytesToHex(sk);
/**
 * The public half of another key. Put behind the first 64 digits of `hex`, it gives a key of the
 * right length whose halves don't match.
 */
const foreignHalf = bytesToHex(Accounts.generateWallet().account.publicKey);

let stores: CrashingStores;
beforeEach(() => {
  stores = crashingStores();
});
afterEach(() => jest.restoreAllMocks());

test('a generated phrase and its private key give the address of the generated account', () => {
  expect(owner.address).toBe(address);
  // Upper case, outer white space and a `0X` prefix have to be tolerated, as pasted text often
  // contains them.
  expect(Accounts.importFromMnemonic(` ${mnemonic.toUpperCase()}\n`)).toEqual(owner);
  expect(Accounts.importFromPrivateKey(`0X${hex}`)).toEqual(owner);
});

// Each row breaks one rule and passes the checks before it: 25 times 'zoo' has the right number of
// words and fails only as a phrase, and cutting one digit from `hex` leaves 127 valid digits.
test.each<[string, () => unknown, string]>([
  ['no phrase', () => Accounts.importFromMnemonic(''), 'Mnemonic must be a non-empty string'],
  [
    '24 words',
    () => Accounts.importFromMnemonic(mnemonic.slice(0, mnemonic.lastIndexOf(' '))),
    'Invalid mnemonic: must contain exactly 25 words',
  ],
  [
    '25 wrong words',
    () => Accounts.importFromMnemonic('zoo '.repeat(25)),
    'Invalid mnemonic phrase: ',
  ],
  ['no key', () => Accounts.importFromPrivateKey(''), 'Private key must be a non-empty string'],
  ['letters', () => Accounts.importFromPrivateKey('0xyz'), 'must be hexadecimal format'],
  ['127 digits', () => Accounts.importFromPrivateKey(hex.slice(1)), 'must be 64 bytes (128 hex'],
  [
    'halves of two keys',
    () => Accounts.importFromPrivateKey(hex.slice(0, 64) + foreignHalf),
    'its two halves do not belong together',
  ],
])('%s is rejected', (_, convert, message) => {
  expect(convert).toThrow(message);
});

test('an imported account gets a label and a colour, and only the result contains its phrase', async () => {
  // The words are separated by a space, a line break and another space, so the phrase must be
  // normalised inside as well as at its ends.
  const phrase = `  ${mnemonic.toUpperCase().replace(/ /g, ' \n ')} `;
  // Two watch accounts come first because the default label counts accounts of all types: 2 + 1
  // gives 'Imported Account 3'.
  await Accounts.addWatchAccount({ address: Accounts.generateWallet().account.address });
  await Accounts.addWatchAccount({ address: Accounts.generateWallet().account.address });
  const account = await Accounts.importStandardAccount({ mnemonic: phrase });
  expect(account).toMatchObject({
    address,
    publicKey: bytesToHex(owner.publicKey),
    type: 'standard',
    label: 'Imported Account 3',
    mnemonic,
    hasBackup: true,
  });
  expect(account.color).toMatch(/^#[0-9A-F]{6}$/);
  // Apart from the phrase, the stored account has to equal the result.
  expect(await Accounts.getAccount(account.id)).toEqual({ ...account, mnemonic: '' });
});

test('an import from a private key has no backup yet', async () => {
  const account = await Accounts.importStandardAccount({ privateKey: `0X${hex}`, label: 'Key' });
  // The phrase in the result is computed from the key. As the caller didn't supply it, it doesn't
  // count as backed up.
  expect(account).toMatchObject({ address, mnemonic, hasBackup: false, label: 'Key' });
});

test('invalid imports are rejected with an explanation', async () => {
  const expectRejected = (params: Parameters<typeof Accounts.importStandardAccount>[0]) =>
    expect(Accounts.importStandardAccount(params)).rejects;
  // This error keeps its class, while the next two are wrapped in a general message that contains
  // the reason.
  await expectRejected({ mnemonic: 'one two' }).toThrow(InvalidMnemonicError);
  await expectRejected({}).toThrow(
    'Failed to import account: Either mnemonic or private key must be provided',
  );
  await expectRejected({ privateKey: 'xy' }).toThrow(
    'Failed to import account: Invalid private key: ',
  );
  await expect(Accounts.addWatchAccount({ address: 'x' })).rejects.toThrow(InvalidAddressError);
  await Accounts.addWatchAccount({ address });
  await expect(Accounts.addWatchAccount({ address })).rejects.toThrow(AccountExistsError);
});

test('importing a phrase adds the key to a watch account, but not to an account that has a key', async () => {
  const watched = await Accounts.addWatchAccount({ address, label: 'Savings' });
  // `defaultLabel` is meant for new accounts only, so the label 'Savings' has to survive.
  const account = await Accounts.importStandardAccount({ mnemonic, defaultLabel: 'Imported' });
  const { id, label, createdAt } = watched;
  expect(account).toMatchObject({ id, label, createdAt, type: 'standard' });
  expect(await Accounts.getAccountCount()).toBe(1);
  // The account has a usable key by now, so a second import has nothing to add.
  await expect(Accounts.importStandardAccount({ mnemonic })).rejects.toThrow(AccountExistsError);
});

test('importing a phrase restores the key of an account that became a watch account', async () => {
  const { id } = await Accounts.importStandardAccount({ mnemonic });
  const manager = RekeyManager.getInstance();
  // Applies network information as an update of the stored account; rekeying to a stranger and
  // back makes the wallet decide again what the account is without the rekeying.
  const applyRekeyInfo = (info: RekeyInfo) =>
    Accounts.updateAccountMetadata(id, (account, wallet) =>
      manager.updateAccountWithRekeyInfo(account, info, wallet),
    );
  stores.secure.clear(); // like a phone that was restored from a system backup
  const stranger = Accounts.generateWallet().account.address;
  // The record still says standard, but its key is gone. After the rekeying ends, the account can
  // therefore only be watched.
  await applyRekeyInfo({ isRekeyed: true, authAddress: stranger });
  await applyRekeyInfo({ isRekeyed: false });
  expect(await Accounts.getAccount(id)).toHaveProperty('type', 'watch');
  // The phrase is imported while the account is rekeyed, so its type doesn't show the new key at
  // first. Only the end of the rekeying reveals that it was recorded.
  await applyRekeyInfo({ isRekeyed: true, authAddress: stranger });
  await Accounts.importStandardAccount({ mnemonic });
  await applyRekeyInfo({ isRekeyed: false });
  expect(await Accounts.getAccount(id)).toHaveProperty('type', 'standard');
});

test('importing a phrase restores a missing key', async () => {
  const { id } = await Accounts.importStandardAccount({ mnemonic, label: 'Savings' });
  stores.secure.clear(); // like a phone that was restored from a system backup
  // The PIN is stored after the clearing so that it can't be lost with the keys; reading the
  // phrase below needs it.
  await AccountSecureStorage.storePin('482915');
  const account = await Accounts.importStandardAccount({ mnemonic });
  expect(account).toMatchObject({ id, label: 'Savings', mnemonic });
  expect(await SecureKeyManager.getMnemonic(address, '482915')).toBe(mnemonic);
  // One account with the same id shows that the key was restored in place.
  expect(await Accounts.getAllAccounts()).toEqual([{ ...account, mnemonic: '' }]);
});

test('importing the phrase of a signer account turns it back into a standard account with the same label', async () => {
  const { id } = await Accounts.importStandardAccount({ mnemonic, label: 'Savings' });
  await AccountSecureStorage.storePin('482915');
  await Accounts.convertStandardToRemoteSigner(id, 'signer');
  // Rekeying covers the signer kind, so the account's type stays 'rekeyed' during the whole import
  // and only the kind beneath it may change.
  const rekey = { authAddress: address, canSign: true };
  await Accounts.updateAccountMetadata(id, (account) => rekeyedAccount(account, rekey));
  const readAccount = () => Accounts.getAccount(id);
  await stores.interruptEachWrite(
    () => Accounts.importStandardAccount({ mnemonic }),
    async ({ error }) => {
      expect(await readAccount()).toMatchObject({ type: 'rekeyed', label: 'Savings', ...rekey });
      // After an interruption both the old and the new kind are acceptable, as long as record and
      // stored key agree. Without an error it has to be the new one.
      const isStandard = hasOwnKey((await readAccount())!);
      if (!error) expect(isStandard).toBe(true);
      // No key may be stored that the wallet record doesn't know about
      expect(await AccountSecureStorage.hasKey(id)).toBe(isStandard);
    },
  );
  expect(await Accounts.getAllAccounts()).toHaveLength(1);
  expect(await SecureKeyManager.getMnemonic(address, '482915')).toBe(mnemonic);
});

test('a failed import does not delete a stored key that the record of an earlier version does not know about', async () => {
  const { id } = await Accounts.importStandardAccount({ mnemonic });
  await AccountSecureStorage.storePin('482915');
  // Makes a record that doesn't mention a key, although the secure store still holds one under the
  // same id.
  await Accounts.updateAccountMetadata(id, (account) => ({
    ...rekeyedAccount(account, { authAddress: address, canSign: true }),
    ownKind: undefined,
    originalOwner: false,
  }));
  await stores.interruptEachWrite(
    () => Accounts.importStandardAccount({ mnemonic }),
    async () => {
      await Accounts.getAllAccounts(); // deletes marked keys
      // The key existed before the import, so undoing an interrupted import must not remove it.
      expect(await SecureKeyManager.getMnemonic(address, '482915')).toBe(mnemonic);
    },
  );
});
