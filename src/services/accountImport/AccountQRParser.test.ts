/*
 * Tests the way of a scanned text from the parser to the stored account. The first part checks
 * which texts are recognised, that results contain no secrets, and how names are kept apart from
 * those of own accounts. The second part imports a scanned key into wallets in different states
 * and reads the stored key back. Both use the same two people: Alice is scanned, and Bob mostly
 * plays the account that the wallet already has.
 */
import { person } from '~/devnet/people';
import { crashingStores } from '~/tests/support/crashingStores';
import { secureStorage } from '@/platform/adapters';
import { MultiAccountWalletService as Accounts } from '@/services/accounts/MultiAccountWalletService';
import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import { stripUnsafeCharacters } from '@/utils/sanitizeText';
import { AccountQRParser } from './AccountQRParser';
import { clearAllAccountSecrets, getAccountSecret } from './accountSecrets';
import { importScannedAccounts } from './importScanned';
import { type KnownAccount, readKnownAccounts } from './scannedAccounts';

const [alice, bob] = [person('alice'), person('bob')];
/**
 * 128 digits for a key of 64 bytes. The first 64 digits are the seed, from which the address can
 * be derived.
 */
const hex = Buffer.from(alice.secretKey).toString('hex');
const base64 = (bytes: Uint8Array) => Buffer.from(bytes).toString('base64url');
const uri = (query: string) => `avm://account/import?${query}`;
const list = (...accounts: unknown[]) => JSON.stringify({ type: 'zun-accounts', accounts });
const read = (text: string, known?: KnownAccount[]) =>
  AccountQRParser.parseQRContent(text, known).accounts;

const standard = { type: 'standard', address: alice.address, isValid: true };
const watch = ({ address }: { address: string }) => ({ type: 'watch', address, isValid: true });
const invalid = (errorMessage: string) => ({ isValid: false, errorMessage });

// Invalid entries and failed imports are logged, which would clutter the test output.
beforeEach(() => jest.spyOn(console, 'error').mockReturnValue());
afterEach(() => jest.restoreAllMocks());

// Each row has a title, the text and the expected accounts. Skipped entries matter as much as
// invalid ones: three keys in the second row give two accounts, as the empty one is dropped, while
// 64 base64 characters of 6 bits make 48 bytes, a length that is reported. A text in Turkish
// capitals contains dotted capital I's, which the phrase reader has to map back to the letters of
// the word list.
test.each<[string, string, object[]]>([
  [
    'a key in a URI',
    uri(`privatekey=${base64(alice.secretKey)}&name=A+B`),
    [{ ...standard, name: 'A B' }],
  ],
  [
    'a seed, an empty key and one of 48 bytes',
    uri(
      `privatekey=${base64(alice.secretKey.slice(0, 32))}&privatekey=&privatekey=${'A'.repeat(64)}`,
    ),
    [
      standard,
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
    [watch(bob), invalid('Invalid address')],
  ],
  ['a phrase', ` ${alice.mnemonic}\n`, [standard]],
  [
    'a phrase in Turkish capitals, with one word per line',
    alice.mnemonic.toLocaleUpperCase('tr').replaceAll(' ', '\n'),
    [standard],
  ],
  ['a key', `0X${hex.toUpperCase()}`, [standard]],
  [
    'a key with the address of another',
    hex.slice(0, 64) + '11'.repeat(32),
    [invalid('Invalid private key')],
  ],
  ['addresses', `${alice.address}\r\n\n ${bob.address}`, [watch(alice), watch(bob)]],
  [
    'a list, in which phrases have priority over keys and addresses',
    list(
      { mnemonic: alice.mnemonic, privateKey: 'x', address: bob.address },
      { mnemonic: 'no phrase', privateKey: hex },
      { name: 'Only a name' },
    ),
    [
      standard,
      invalid('Invalid mnemonic phrase'),
      { name: 'Only a name', ...invalid('No valid account data provided') },
    ],
  ],
  [
    'a list with fields of wrong types',
    list(
      null,
      { address: 7 },
      { mnemonic: [] },
      { address: bob.address, name: {} },
      { privateKey: hex, name: null },
    ),
    [...Array(4).fill({ isValid: false, address: '', name: expect.any(String) }), standard],
  ],
  ['an empty list', list(), []],
])('parses %s, and the result contains no secrets', (_, text, accounts) => {
  const result = AccountQRParser.parseQRContent(text);
  // Arrays must have the same length here, so an additional account would fail the test too.
  expect(result).toMatchObject({ isAccountData: true, accounts });
  // A secret is stored exactly for valid accounts with a key; watch accounts and invalid entries
  // must not refer to one.
  for (const { type, isValid, secretId } of result.accounts)
    expect(Boolean(secretId)).toBe(type === 'standard' && isValid);
  // Looks for the seed instead of the whole key, so that a result with only half of the key fails
  // as well.
  expect(JSON.stringify(result)).not.toMatch(
    new RegExp(`${hex.slice(0, 64)}|${alice.mnemonic}`, 'i'),
  );
});

// Near misses of the formats: a key with 127 digits, an address followed by a line that is none, a
// payment URI, and a list whose `accounts` is an object instead of an array.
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

// A scanned key only adds something to a watch account or to one whose key is missing. For the
// other types it is a duplicate, as is an address that is already watched.
test.each<[KnownAccount['type'], string]>([
  ['standard', hex],
  ['ledger', hex],
  ['remote_signer', hex],
  ['watch', alice.address],
])('an existing %s account is a duplicate, whose secret is not kept', (type, text) => {
  expect(read(text, [{ id: 'known', type, address: alice.address }])).toMatchObject([
    { isDuplicate: true, isUpgrade: false, secretId: undefined },
  ]);
});

/** The name that Alice's account gets if the wallet has another one. */
function scannedName(name: string, label?: string, { address } = bob) {
  // With Bob's address, the own account differs from the scanned one, so a similar name must be
  // told apart.
  const own = { id: 'known', type: 'standard', address, label } as const;
  return read(list({ address: alice.address, name }), [own])[0]!.name;
}

// The pairs look alike but differ in invisible characters, spacing, capitals or script, such as
// the digit 3 for a Cyrillic letter. The scanned name stays readable and gets the first four
// characters of its own address, even if both names are equal, as in the last row.
test.each([
  ['main\u200b  account', 'Main Account'],
  ['M\u0430in Account', 'Main Account'], // the second letter is Cyrillic
  ['M\u13aain Account', 'Main Account'], // Cherokee
  ['Main Account\u200c', 'Main Account'],
  ['Main Account™', 'Main Account'],
  ['Main Account', 'Mаin Ꭺccount'],
  ['3арплата', 'Зарплата'],
  ['工资\u200c', '工资'],
  ['***', '***'],
])('a scanned account called "%s" is not taken for the own account "%s"', (name, own) =>
  expect(scannedName(name, own)).toBe(
    `${stripUnsafeCharacters(name)} (${alice.address.slice(0, 4)})`,
  ),
);

// Without a valid address there is nothing to derive an addition from, so the name stays as
// scanned and the entry is marked invalid.
test.each([undefined, bob.address.slice(0, 9)])(
  'a damaged account with the name of an own one and the address %s is shown as it is',
  (address) => {
    const own = { id: 'known', type: 'standard', address: bob.address, label: 'Savings' } as const;
    const [damaged] = read(list({ name: 'Savings', address }), [own]);
    expect(damaged).toMatchObject({ name: 'Savings', isValid: false });
  },
);

test('the addition to a name can belong to no other account', () => {
  const own = 'Main Account';
  const start = alice.address.slice(0, 4);
  // Bob's address now starts with the same four characters as Alice's, so four would fit both
  // accounts and the addition has to grow to five.
  const other = { ...bob, address: start + bob.address.slice(4) };
  expect(scannedName(own, own, other)).toBe(`${own} (${alice.address.slice(0, 5)})`);
});

// A name like "Main Account (ABCD)" with the start of Bob's address would pass for Bob's account.
// Each row writes that addition in another way, and the scanned name must still get Alice's own
// addition behind it.
test.each([
  ['as the wallet writes it', (address: string) => ` (${address.slice(0, 4)})`],
  ['with more letters', (address: string) => ` (${address.slice(0, 5)})`],
  ['with fewer letters, in other brackets', (address: string) => ` [${address.slice(0, 2)}]`],
  ['in lower case', (address: string) => ` – ${address.slice(0, 12).toLowerCase()}`],
  ['with a letter of another script', (address: string) => ` (Ꮶ${address.slice(1, 7)})`],
  ['with its end', (address: string) => ` (${address.slice(0, 6)}–${address.slice(-4)})`],
])('a scanned account cannot have the address of an own one in its name, %s', (_, addition) => {
  for (const own of ['Main Account', 'Мой дом 🏠', '工资']) {
    const pretended = own + addition(bob.address);
    const expected = `${pretended} (${alice.address.slice(0, 4)})`;
    expect(scannedName(pretended, own)).toBe(expected);
    // The own label may already end with an addition itself, which must not hide the similarity.
    expect(scannedName(pretended, `${own} (${bob.address.slice(0, 4)})`)).toBe(expected);
  }
});

// The counterpart of the tests above: names that are merely short, share a word or a character
// with the own one, or use the same script must not get an addition. The last row has an own
// account without a label.
test.each([
  ['Savings', 'Main Account'],
  ['Main Account 2', 'Main Account'],
  ['储蓄', '工资'],
  ['储蓄卡', 'Bob'],
  ['工资卡', '工资'],
  ['储蓄 USDT', '工资 USDT'],
  ['Дача', 'Работа'],
  ['🐶', '🐱'],
  ['🐶🐱🐭', 'Bob'],
  ['Savings', undefined],
])('a scanned account called "%s" keeps its name beside the own account "%s"', (name, own) =>
  expect(scannedName(name, own)).toBe(name),
);

// Here the own account has Alice's address, so the equal name belongs to the same account and
// needs no addition.
test('an account that is scanned again keeps its name', () =>
  expect(scannedName('Main Account', 'Main Account', alice)).toBe('Main Account'));

test('cleared secrets are wiped', () => {
  const encode = jest.spyOn(TextEncoder.prototype, 'encode');
  const { secretId } = read(alice.mnemonic)[0]!;
  // The spy returns the very array that is kept in memory, so its content can be checked after the
  // wipe. It is found by its length: the words are plain ASCII, so the phrase has as many bytes as
  // characters.
  const stored = encode.mock.results.find(({ value }) => value.length === alice.mnemonic.length)!;
  expect(getAccountSecret(secretId!)).toEqual({ mnemonic: alice.mnemonic });

  clearAllAccountSecrets();
  expect(getAccountSecret(secretId!)).toBeUndefined();
  // A set with the single member 0 means that every byte was overwritten.
  expect(new Set(stored.value)).toEqual(new Set([0]));
});

describe('importScannedAccounts', () => {
  const PIN = '482915';
  // Reads the known accounts anew for each attempt, as an earlier one may have changed the wallet.
  const scanAndImport = async () => importScannedAccounts(read(hex, await readKnownAccounts()));
  const keyOf = async (id: string) => [...(await AccountSecureStorage.getPrivateKey(id, PIN))];

  test('an interrupted import of the key does not delete the watch account', async () => {
    const stores = crashingStores();
    await AccountSecureStorage.storePin(PIN);
    const label = 'Savings';
    const { id } = await Accounts.addWatchAccount({ address: alice.address, label });
    await stores.interruptEachWrite(scanAndImport, async () => {
      // The type is left open here; what must survive is the account with its id and address.
      expect(await Accounts.getAllAccounts()).toMatchObject([{ id, address: alice.address }]);
    });
    // The watch account became a full one in place: it keeps its id and label, and there is no
    // second account.
    expect(await Accounts.getAllAccounts()).toMatchObject([{ id, type: 'standard', label }]);
    expect(await keyOf(id)).toEqual([...alice.secretKey]);
  });

  test.each([
    ['missing', (id: string) => AccountSecureStorage.deleteAccount(id)],
    ['damaged', () => secureStorage.deleteItem('zun_account_kek')],
  ])('restores a key that is %s', async (_, removeKey) => {
    crashingStores();
    await AccountSecureStorage.storePin(PIN);
    const { id } = await Accounts.importStandardAccount({ privateKey: hex });
    // As long as the key is usable, scanning it again adds nothing.
    expect(read(hex, await readKnownAccounts())).toMatchObject([{ isDuplicate: true }]);
    await removeKey(id);

    // An address alone can't restore the key, so it remains a duplicate even now.
    expect(read(alice.address, await readKnownAccounts())).toMatchObject([{ isDuplicate: true }]);
    // The scanned key is no duplicate any more and is stored under the existing id.
    expect(await scanAndImport()).toEqual({ imported: 1, failures: [] });
    expect(await keyOf(id)).toEqual([...alice.secretKey]);
  });

  test('does not bring back a key that was moved to a signer phone, and says how to do that', async () => {
    crashingStores();
    await AccountSecureStorage.storePin(PIN);
    const { id } = await Accounts.importStandardAccount({ privateKey: hex });
    await Accounts.convertStandardToRemoteSigner(id, 'signer');
    const [scanned] = read(hex, await readKnownAccounts());
    // The missing key is intended here, so the account counts as a duplicate and comes with advice
    // instead of a secret.
    expect(scanned).toMatchObject({ isDuplicate: true, secretId: undefined });
    expect(scanned!.importAdvice).toContain('If that phone is lost or broken, delete');
    await Accounts.deleteAccount(id);
    // Once the account is deleted, its address is unknown and the same scan imports it.
    expect(await scanAndImport()).toEqual({ imported: 1, failures: [] });
  });

  test('adds the own key of a rekeyed account', async () => {
    crashingStores();
    await AccountSecureStorage.storePin(PIN);
    await Accounts.importStandardAccount({ mnemonic: bob.mnemonic });
    // Alice's account enters the wallet with Bob's address as its authority, while only Bob's key
    // has been imported. The scan then has to add her own key to that account.
    const { id } = await Accounts.importAuthAccount({
      authAccount: { address: alice.address, authAddress: bob.address, networkName: 'Zun' },
    });
    expect(await scanAndImport()).toEqual({ imported: 1, failures: [] });
    expect(await keyOf(id)).toEqual([...alice.secretKey]);
  });
});
