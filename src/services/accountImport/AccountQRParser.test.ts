import { person } from '~/devnet/people';
import { crashingStores } from '~/tests/support/crashingStores';
import { secureStorage } from '@/platform/adapters';
import { MultiAccountWalletService as Accounts } from '@/services/accounts/MultiAccountWalletService';
import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import { AccountQRParser } from './AccountQRParser';
import { clearAllAccountSecrets, getAccountSecret } from './accountSecrets';
import { importScannedAccounts } from './importScanned';
import { type KnownAccount, readKnownAccounts } from './scannedAccounts';

const [alice, bob] = [person('alice'), person('bob')];
const hex = Buffer.from(alice.secretKey).toString('hex');
const base64 = (bytes: Uint8Array) => Buffer.from(bytes).toString('base64url');
const uri = (query: string) => `avm://account/import?${query}`;
const list = (...accounts: unknown[]) => JSON.stringify({ type: 'zun-accounts', accounts });
const read = (text: string, known?: KnownAccount[]) =>
  AccountQRParser.parseQRContent(text, known).accounts;

const full = { type: 'standard', address: alice.address, isValid: true };
const watched = ({ address }: { address: string }) => ({ type: 'watch', address, isValid: true });
const invalid = (errorMessage: string) => ({ isValid: false, errorMessage });

beforeEach(() => jest.spyOn(console, 'error').mockReturnValue());
afterEach(() => jest.restoreAllMocks());

test.each<[string, string, object[]]>([
  [
    'a key in a URI',
    uri(`privatekey=${base64(alice.secretKey)}&name=A+B`),
    [{ ...full, name: 'A B' }],
  ],
  [
    'a seed, an empty key and one of 48 bytes',
    uri(
      `privatekey=${base64(alice.secretKey.slice(0, 32))}&privatekey=&privatekey=${'A'.repeat(64)}`,
    ),
    [
      full,
      {
        type: 'standard',
        name: 'Invalid Entry',
        ...invalid('Unsupported ARC-0300 private key length: 48 bytes'),
      },
    ],
  ],
  [
    'addresses in a URI',
    uri(`address=${bob.address}&address=&address=x`),
    [watched(bob), invalid('Invalid address')],
  ],
  ['a phrase', ` ${alice.mnemonic}\n`, [full]],
  [
    'a phrase in capitals, a word a line',
    alice.mnemonic.toUpperCase().replaceAll(' ', '\n'),
    [full],
  ],
  ['a key', `0X${hex.toUpperCase()}`, [full]],
  [
    'a key with the address of another',
    hex.slice(0, 64) + '11'.repeat(32),
    [invalid('Invalid private key')],
  ],
  ['addresses', `${alice.address}\r\n\n ${bob.address}`, [watched(alice), watched(bob)]],
  [
    'a list, in which the phrase decides',
    list(
      { mnemonic: alice.mnemonic, privateKey: 'x', address: bob.address },
      { mnemonic: 'no phrase', privateKey: hex },
      { name: 'Only a name' },
    ),
    [
      full,
      invalid('Invalid mnemonic phrase'),
      { name: 'Only a name', ...invalid('No valid account data provided') },
    ],
  ],
  [
    'a list with members of other types',
    list(
      null,
      { address: 7 },
      { mnemonic: [] },
      { address: bob.address, name: {} },
      { privateKey: hex, name: null },
    ),
    [...Array(4).fill({ isValid: false, address: '', name: expect.any(String) }), full],
  ],
  ['an empty list', list(), []],
])('reads %s, and no secret goes into a record', (_, text, accounts) => {
  const result = AccountQRParser.parseQRContent(text);
  expect(result).toMatchObject({ isAccountData: true, accounts });
  for (const { type, isValid, secretId } of result.accounts)
    expect(Boolean(secretId)).toBe(type === 'standard' && isValid);
  expect(JSON.stringify(result)).not.toMatch(
    new RegExp(`${hex.slice(0, 64)}|${alice.mnemonic}`, 'i'),
  );
});

test.each([
  '',
  'null',
  hex.slice(1),
  `${alice.address}\nand more`,
  `algorand://${alice.address}?amount=1`,
  '{"type":"zun-accounts","accounts":{}}',
])('finds no account in "%s"', (text) => {
  expect(AccountQRParser.parseQRContent(text)).toEqual({
    isAccountData: false,
    accounts: [],
    errorMessage: 'QR code does not contain valid account data',
  });
});

test.each<[KnownAccount['type'], string]>([
  ['standard', hex],
  ['ledger', hex],
  ['remote_signer', hex],
  ['watch', alice.address],
])('what the wallet has as a %s account is a duplicate, whose secret is not held', (type, text) => {
  expect(read(text, [{ id: 'known', type, address: alice.address }])).toMatchObject([
    { isDuplicate: true, isUpgrade: false, secretId: undefined },
  ]);
});

test('a cleared secret is overwritten, not only forgotten', () => {
  const encode = jest.spyOn(TextEncoder.prototype, 'encode');
  const { secretId } = read(alice.mnemonic)[0]!;
  const held = encode.mock.results.find(({ value }) => value.length === alice.mnemonic.length)!;
  expect(getAccountSecret(secretId!)).toEqual({ mnemonic: alice.mnemonic });

  clearAllAccountSecrets();
  expect(getAccountSecret(secretId!)).toBeUndefined();
  expect(new Set(held.value)).toEqual(new Set([0]));
});

describe('into the wallet', () => {
  const PIN = '482915';
  const scanAndImport = async () => importScannedAccounts(read(hex, await readKnownAccounts()));
  const keyOf = async (id: string) => [...(await AccountSecureStorage.getPrivateKey(id, PIN))];

  test('an upgrade that is interrupted keeps the watched account', async () => {
    const stores = crashingStores();
    await AccountSecureStorage.storePin(PIN);
    const { id } = await Accounts.addWatchAccount({ address: alice.address });
    await stores.interruptEachWrite(scanAndImport, async () => {
      expect(await Accounts.getAllAccounts()).toMatchObject([{ id, address: alice.address }]);
    });
    expect(await Accounts.getAllAccounts()).toMatchObject([{ id, type: 'standard' }]);
    expect(await keyOf(id)).toEqual([...alice.secretKey]);
  });

  test.each([
    ['missing', (id: string) => AccountSecureStorage.deleteAccount(id)],
    ['damaged', () => secureStorage.deleteItem('zun_account_kek')],
  ])('an account whose key is %s gets it back', async (_, lose) => {
    crashingStores();
    await AccountSecureStorage.storePin(PIN);
    const { id } = await Accounts.importStandardAccount({ privateKey: hex });
    expect(read(hex, await readKnownAccounts())).toMatchObject([{ isDuplicate: true }]);
    await lose(id);

    expect(read(alice.address, await readKnownAccounts())).toMatchObject([{ isDuplicate: true }]);
    expect(await scanAndImport()).toEqual({ imported: 1, failures: [] });
    expect(await keyOf(id)).toEqual([...alice.secretKey]);
  });

  test('an account that was found rekeyed to another gets its own key', async () => {
    crashingStores();
    await AccountSecureStorage.storePin(PIN);
    await Accounts.importStandardAccount({ mnemonic: bob.mnemonic });
    const { id } = await Accounts.importAuthAccount({
      authAccount: { address: alice.address, authAddress: bob.address, networkName: 'Zun' },
    });
    expect(await scanAndImport()).toEqual({ imported: 1, failures: [] });
    expect(await keyOf(id)).toEqual([...alice.secretKey]);
  });
});
