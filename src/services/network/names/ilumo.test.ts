import { startDevnet, type Devnet } from '~/devnet/devnet';
import { person } from '~/devnet/people';
import { reportRequest } from '@/platform/http/reconnections';
import { endpoints } from '@/platform/environment';
import { formatAddressSync, isLikelyIlumoName, resolveAddressOrName } from './addressDisplay';
import { IlumoService } from './ilumo';
import { NetworkId } from '@/services/network/networks';
import { NetworkService } from '@/services/network/NetworkService';

const alice = person('alice').address;
const bob = person('bob').address;
const nameless = person('dave').address;

let devnet: Devnet;
let ilumo: IlumoService;

beforeAll(async () => {
  devnet = await startDevnet();
  endpoints.ilumo = `${devnet.url}/ilumo`;
});
afterAll(() => devnet.close());

beforeEach(() => {
  ilumo = new IlumoService(); // with an empty cache
  jest.spyOn(IlumoService, 'getInstance').mockReturnValue(ilumo);
  jest.spyOn(globalThis, 'fetch');
  for (const method of ['log', 'warn', 'error'] as const) {
    jest.spyOn(console, method).mockReturnValue();
  }
});
afterEach(() => jest.restoreAllMocks());

const respondOnce = (results: object[], status = 200) =>
  jest.mocked(fetch).mockResolvedValueOnce(new Response(JSON.stringify({ results }), { status }));

test('looks up many addresses with one request and caches their names', async () => {
  const addresses = [alice, nameless, 'no address', bob];
  const [names, again] = await Promise.all([ilumo.getNames(addresses), ilumo.getNames(addresses)]);
  expect(Array.from(names, ([, info]) => info?.name)).toEqual([
    'alice.zun',
    undefined,
    undefined,
    'bob.zun',
  ]);
  expect(again).toEqual(names);
  expect(await ilumo.getName(alice)).toMatchObject({ bio: 'Paints with light' });
  expect(fetch).toHaveBeenCalledTimes(1);
});

test('combines the lookups of a list into few requests with up to 50 addresses', async () => {
  const strangers = Array.from({ length: 119 }, (_, i) => person(`stranger ${i}`).address);
  const names = await Promise.all([...strangers, bob].map((address) => ilumo.getName(address)));
  expect(names.at(-1)).toMatchObject({ name: 'bob.zun' });
  expect(fetch).toHaveBeenCalledTimes(3);
});

test('refreshes a name after five minutes, and keeps the old one when that fails', async () => {
  await ilumo.getName(alice);
  jest.spyOn(Date, 'now').mockReturnValue(Date.now() + 300_001);
  respondOnce([], 500);
  expect(await ilumo.getName(alice)).toMatchObject({ name: 'alice.zun' });
  expect(fetch).toHaveBeenCalledTimes(2);
});

test('repeats a failed lookup once the network is back', async () => {
  respondOnce([], 500);
  expect(await ilumo.getName(alice)).toBeNull();
  expect(await ilumo.getName(alice)).toBeNull();
  expect(fetch).toHaveBeenCalledTimes(1);

  jest.spyOn(Date, 'now').mockReturnValueOnce(Date.now() + 60_000);
  [false, true].forEach(reportRequest);
  expect(await ilumo.getName(alice)).toMatchObject({ name: 'alice.zun' });
});

test.each([
  ['an address', bob],
  ['a shortened address', '36E677...4J5E'],
  ['a shortened address with other dots', '36E677\u2024\u2024\u20244J5E'],
  ['a name with an invisible character', 'bob\u200d.zun'],
  ['a name with a Cyrillic letter', 'b\u043eb.zun'],
  ['a name with spaces around it', ' bob.zun '],
])('ignores %s as a name', async (_what, name) => {
  respondOnce([{ name, address: alice }]);
  expect((await ilumo.getName(alice))?.name).toBe('');
  respondOnce([
    { name, address: alice },
    { name: 'bob.zun', address: bob },
  ]);
  expect(await ilumo.findNames('bob')).toMatchObject([{ name: 'bob.zun', address: bob }]);
});

test('ignores a row for another address', async () => {
  respondOnce([{ name: 'bob.zun', address: bob }]);
  expect(await ilumo.getName(alice)).toBeNull();
});

describe('an entered name resolves', () => {
  test.each([
    ['to its account', ' Alice.ZUN ', alice],
    ['to the account of the name with its ending', 'alice', alice],
    ['to null when it is unknown', 'nobody.zun', null],
  ])('%s', async (_whom, typed, address) => {
    expect(await resolveAddressOrName(typed)).toBe(address);
  });

  test.each<[string, string, object[]]>([
    ['another name that is listed first', 'alice', [{ name: 'bob.zun', address: bob }]],
    ['a longer name', 'alice.zun', [{ name: 'alice.zun.zun', address: bob }]],
    ['a name with more before its ending', 'alice', [{ name: 'alice-2.zun', address: bob }]],
    [
      'one of several endings',
      'alice',
      [
        { name: 'alice.zun', address: alice },
        { name: 'alice.old', address: bob },
      ],
    ],
    ['an invalid address', 'alice', [{ name: 'alice.zun', address: alice.toLowerCase() }]],
  ])('never to %s', async (_whom, typed, rows) => {
    respondOnce(rows);
    expect(await resolveAddressOrName(typed)).toBeNull();
  });

  test('without using names that were cached for an address', async () => {
    respondOnce([{ name: 'alice.zun', address: bob }]); // the response for bob's address
    await ilumo.getName(bob);
    expect(await resolveAddressOrName('alice.zun')).toBe(alice);
  });

  test('at the next attempt after a failed request', async () => {
    respondOnce([], 503);
    expect(await resolveAddressOrName('alice.zun')).toBeNull();
    expect(await resolveAddressOrName('alice.zun')).toBe(alice);
  });
});

test('findAddress ignores cached results older than maxAge', async () => {
  respondOnce([{ name: 'alice.zun', address: bob }]);
  await ilumo.findAddress('alice.zun');
  jest.spyOn(Date, 'now').mockReturnValue(Date.now() + 1);
  expect(await ilumo.findAddress('alice.zun')).toMatchObject({ address: bob });
  expect(await ilumo.findAddress('alice.zun', 0)).toMatchObject({ address: alice });
});

test('an address resolves to itself, and a mistyped one to null without a request', async () => {
  const mistyped = alice.replace(/.$/, 'A');
  expect(await resolveAddressOrName(` ${alice} `)).toBe(alice);
  // Addresses don't contain these characters, but they are easily confused with ones that do
  const misread = [...'0189-_'].map((char) => alice.slice(0, 20) + char + alice.slice(21));
  for (const wrong of [mistyped, alice.slice(1), alice.toLowerCase(), `${alice}A`, ...misread]) {
    expect(await resolveAddressOrName(wrong)).toBeNull();
    expect(isLikelyIlumoName(wrong)).toBe(false);
  }
  expect(fetch).not.toHaveBeenCalled();
});

test('names work only while the Zun network is active, or when a lookup is explicitly for it', async () => {
  const network = NetworkService.getInstance();
  NetworkService.getInstance(NetworkId.ALGORAND_MAINNET); // must not disable names
  expect(ilumo.isServiceEnabled()).toBe(true);

  await network.switchNetwork(NetworkId.ALGORAND_MAINNET);
  expect(isLikelyIlumoName('alice.zun')).toBe(false);
  expect(await resolveAddressOrName('alice.zun')).toBeNull();
  expect(await ilumo.getName(alice)).toBeNull();
  expect(isLikelyIlumoName('alice.zun', NetworkId.ZUN_MAINNET)).toBe(true);
  expect(await ilumo.withServiceEnabled(() => ilumo.getName(bob))).toMatchObject({
    name: 'bob.zun',
  });
  expect(ilumo.isServiceEnabled()).toBe(false);

  await network.switchNetwork(NetworkId.ZUN_MAINNET);
  expect(isLikelyIlumoName('alice.zun')).toBe(true);
});

test('searches by a part of the name and leaves out rows without a valid name and address', async () => {
  expect(await ilumo.searchNames(' a ')).toEqual([]);
  expect(fetch).not.toHaveBeenCalled();
  expect(await ilumo.searchNames('ali')).toMatchObject([{ name: 'alice.zun', address: alice }]);
  respondOnce([
    { address: alice },
    { name: 'x.zun', address: 'x' },
    { name: 'b.zun', address: bob },
  ]);
  expect(await ilumo.searchNames('zun')).toMatchObject([{ name: 'b.zun' }]);
});

test('a capital I cannot pass for a lower-case L, as all names are in lower case', async () => {
  const name = 'aIice.zun';
  const expected = { name: 'aiice.zun', address: bob };
  respondOnce([{ name, address: bob }]);
  expect(await ilumo.getName(bob)).toMatchObject(expected);
  respondOnce([{ name, address: bob }]);
  expect(await ilumo.getAddress(name)).toMatchObject(expected);
  respondOnce([{ name, address: bob }]);
  expect(await ilumo.searchNames(name)).toMatchObject([expected]);
});

test.each([
  ['https://a.example/p?size=2&avatar=small', 'https://a.example/p?size=2&avatar=full'],
  ['https://a.example/p?avatar=full', 'https://a.example/p?avatar=full'],
])('the full-size picture of %s', async (avatar, full) => {
  respondOnce([{ name: 'alice.zun', address: alice, metadata: { avatar } }]);
  expect(await ilumo.getAvatarUrl(alice)).toBe(avatar);
  expect(await ilumo.getAvatarUrl(alice, true)).toBe(full);
});

test.each([
  [true, ['abc', 'a-b_c', 'alice.zun', 'a.b', ' ALICE.zun ']],
  [false, ['ab', 'alice.', 'alice.z1', 'a.b.c', 'al ice', '']],
])('isValidNameFormat returns %s for %j', (valid, names) => {
  for (const name of names)
    expect([name, IlumoService.isValidNameFormat(name)]).toEqual([name, valid]);
});

test.each([
  [alice, undefined, {}, `${alice.slice(0, 6)}...${alice.slice(-4)}`],
  [alice, { name: '', address: alice }, { showFullAddress: true }, alice],
  [alice, { name: 'alice.zun', address: alice }, {}, 'alice.zun'],
  ['App 5', { name: 'alice.zun', address: alice }, {}, 'App 5'],
  ['', undefined, {}, 'Invalid Address'],
])('formatAddressSync(%j, %j, %j) shows %j', (address, info, options, displayText) => {
  expect(formatAddressSync(address, info, options)).toMatchObject({
    displayText,
    hasName: displayText === 'alice.zun',
  });
});
