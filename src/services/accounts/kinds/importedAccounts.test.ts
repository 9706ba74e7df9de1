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
const { addr, sk } = mnemonicToSecretKey(mnemonic);
const address = addr.toString();
const hex = bytesToHex(sk);
const foreignHalf = bytesToHex(Accounts.generateWallet().account.publicKey);

let stores: CrashingStores;
beforeEach(() => {
  stores = crashingStores();
});
afterEach(() => jest.restoreAllMocks());

test('a generated phrase is that of the shown account', () => {
  expect(owner.address).toBe(address);
  expect(Accounts.importFromMnemonic(` ${mnemonic.toUpperCase()}\n`)).toEqual(owner);
  expect(Accounts.importFromPrivateKey(`0X${hex}`)).toEqual(owner);
});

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
])('%s is refused', (_, convert, message) => {
  expect(convert).toThrow(message);
});

test('an import is named, coloured and answered with its phrase', async () => {
  const phrase = `  ${mnemonic.toUpperCase().replace(/ /g, ' \n ')} `;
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
  expect(await Accounts.getAccount(account.id)).toEqual({ ...account, mnemonic: '' });
});

test('an import from a private key has no backup yet', async () => {
  const account = await Accounts.importStandardAccount({ privateKey: `0X${hex}`, label: 'Key' });
  expect(account).toMatchObject({ address, mnemonic, hasBackup: false, label: 'Key' });
});

test('what can not be imported is refused with its reason', async () => {
  const refused = (params: Parameters<typeof Accounts.importStandardAccount>[0]) =>
    expect(Accounts.importStandardAccount(params)).rejects;
  await refused({ mnemonic: 'one two' }).toThrow(InvalidMnemonicError);
  await refused({}).toThrow(
    'Failed to import account: Either mnemonic or private key must be provided',
  );
  await refused({ privateKey: 'xy' }).toThrow('Failed to import account: Invalid private key: ');
  await expect(Accounts.addWatchAccount({ address: 'x' })).rejects.toThrow(InvalidAddressError);
  await Accounts.addWatchAccount({ address });
  await expect(Accounts.addWatchAccount({ address })).rejects.toThrow(AccountExistsError);
});

test('a phrase takes over an account that was only watched, but never one that has a key', async () => {
  const watched = await Accounts.addWatchAccount({ address, label: 'Savings' });
  const account = await Accounts.importStandardAccount({ mnemonic });
  const { id, label, createdAt } = watched;
  expect(account).toMatchObject({ id, label, createdAt, type: 'standard' });
  expect(await Accounts.getAccountCount()).toBe(1);
  await expect(Accounts.importStandardAccount({ mnemonic })).rejects.toThrow(AccountExistsError);
});

test('a phrase brings back the key of an account that a network’s answer has turned into a watched one', async () => {
  const { id } = await Accounts.importStandardAccount({ mnemonic });
  const manager = RekeyManager.getInstance();
  const see = (info: RekeyInfo) =>
    Accounts.updateAccountMetadata(id, (account, wallet) =>
      manager.updateAccountWithRekeyInfo(account, info, wallet),
    );
  stores.secure.clear(); // a backup of the phone holds everything else
  const elsewhere = Accounts.generateWallet().account.address;
  await see({ isRekeyed: true, authAddress: elsewhere });
  await see({ isRekeyed: false });
  expect(await Accounts.getAccount(id)).toHaveProperty('type', 'watch');
  await see({ isRekeyed: true, authAddress: elsewhere });
  await Accounts.importStandardAccount({ mnemonic });
  await see({ isRekeyed: false });
  expect(await Accounts.getAccount(id)).toHaveProperty('type', 'standard');
});

test('an import brings back the key that an account lost on its way to another phone', async () => {
  const { id } = await Accounts.importStandardAccount({ mnemonic, label: 'Savings' });
  stores.secure.clear(); // a backup of the phone holds everything else
  await AccountSecureStorage.storePin('482915');
  const account = await Accounts.importStandardAccount({ mnemonic });
  expect(account).toMatchObject({ id, label: 'Savings', mnemonic });
  expect(await SecureKeyManager.getMnemonic(address, '482915')).toBe(mnemonic);
  expect(await Accounts.getAllAccounts()).toEqual([{ ...account, mnemonic: '' }]);
});

test('the phrase of an account that a signer phone took over brings it back, with its place and name', async () => {
  const { id } = await Accounts.importStandardAccount({ mnemonic, label: 'Savings' });
  await AccountSecureStorage.storePin('482915');
  await Accounts.convertStandardToRemoteSigner(id, 'signer');
  const rekey = { authAddress: address, canSign: true };
  await Accounts.updateAccountMetadata(id, (account) => rekeyedAccount(account, rekey));
  const handedOver = () => Accounts.getAccount(id);
  await stores.interruptEachWrite(
    () => Accounts.importStandardAccount({ mnemonic }),
    async ({ error }) => {
      expect(await handedOver()).toMatchObject({ type: 'rekeyed', label: 'Savings', ...rekey });
      const isBack = hasOwnKey((await handedOver())!);
      if (!error) expect(isBack).toBe(true);
      // One or the other: a key that nobody knows of is one that nobody guards
      expect(await AccountSecureStorage.hasKey(id)).toBe(isBack);
    },
  );
  expect(await Accounts.getAllAccounts()).toHaveLength(1);
  expect(await SecureKeyManager.getMnemonic(address, '482915')).toBe(mnemonic);
});

test('an import that fails leaves the key of which an earlier version recorded no sign', async () => {
  const { id } = await Accounts.importStandardAccount({ mnemonic });
  await AccountSecureStorage.storePin('482915');
  await Accounts.updateAccountMetadata(id, (account) => ({
    ...rekeyedAccount(account, { authAddress: address, canSign: true }),
    ownKind: undefined,
    originalOwner: false,
  }));
  await stores.interruptEachWrite(
    () => Accounts.importStandardAccount({ mnemonic }),
    async () => {
      await Accounts.getAllAccounts(); // deletes what has been given up
      expect(await SecureKeyManager.getMnemonic(address, '482915')).toBe(mnemonic);
    },
  );
});
