import { setFlagsFromString } from 'node:v8';
import { runInNewContext } from 'node:vm';

import { mintNft } from '~/devnet/contractActions';
import { type Devnet, startDevnet } from '~/devnet/devnet';
import { person } from '~/devnet/people';
import { NFT_CONSTANTS } from './constants';
import { NFTService } from './NFTService';
import type { NFTTokenPage } from './types';

const bob = person('bob').address;
const HARBOUR_LIGHTS = 40400001;
const json = (body: unknown) => new Response(JSON.stringify(body));

beforeEach(() => {
  jest.spyOn(console, 'warn').mockReturnValue();
  jest.spyOn(console, 'error').mockReturnValue();
});
afterEach(() => jest.restoreAllMocks());

describe('with the devnet', () => {
  let devnet: Devnet;
  const { BASE_URL } = NFT_CONSTANTS;

  beforeAll(async () => {
    devnet = await startDevnet();
    NFT_CONSTANTS.BASE_URL = `${devnet.url}/lodan/nft-indexer/v1`;
  });
  afterAll(async () => {
    NFT_CONSTANTS.BASE_URL = BASE_URL;
    await devnet.close();
  });

  test("loads an account's NFTs, and a collection page by page", async () => {
    mintNft(devnet.world, HARBOUR_LIGHTS, bob, { name: 'Late', image: 'ipfs://late' });
    const { tokens } = await NFTService.fetchUserNFTs(bob);
    expect(tokens.map(NFTService.getDisplayName)).toEqual([
      'Harbour Lights #4',
      'Late',
      'Night Birds #2',
      'Night Birds #3',
    ]);
    expect(tokens.map(NFTService.hasValidImage)).toEqual([true, false, true, true]);

    const first = await NFTService.fetchTokensByCollection(HARBOUR_LIGHTS, { limit: 5 });
    const { nextToken } = first;
    const second = await NFTService.fetchTokensByCollection(HARBOUR_LIGHTS, {
      limit: 5,
      nextToken,
    });
    expect([...first.tokens, ...second.tokens].map(({ tokenId }) => tokenId)).toEqual(
      Array.from({ length: 9 }, (_, i) => String(i + 1)),
    );
    expect(second.nextToken).toBeUndefined();
  });

  test('NFTs load although strangers have sent many with huge metadata', async () => {
    const victim = person('a victim').address;
    const spam = { name: 'Spam', description: 'x'.repeat(250_000) };
    for (let i = 0; i < 60; i++) mintNft(devnet.world, HARBOUR_LIGHTS, victim, spam);
    mintNft(devnet.world, HARBOUR_LIGHTS, victim, { name: 'Own' });
    const requests = jest.spyOn(NFTService, 'fetchWithTimeout');
    const found = [];
    let page: NFTTokenPage | undefined;
    do {
      page = await NFTService.fetchUserNFTs(victim, page);
      found.push(...page.tokens);
    } while (page.nextToken);
    expect(found).toHaveLength(61);
    expect(found.at(-1)!.metadata.name).toBe('Own');
    // Only the first page may have refused responses
    const limits = requests.mock.calls.map(([url]) => new URL(url).searchParams.get('limit'));
    expect(limits.slice(0, 6)).toEqual([null, '100', '13', '2', '2', '2']);
  });

  test('finds collections by name', async () => {
    const { collections } = await NFTService.fetchCollections({ name: 'night b' });
    expect(collections).toMatchObject([{ name: 'Night Birds', totalSupply: 6, uniqueOwners: 3 }]);
  });
});

describe('with simulated responses', () => {
  const fetch = () => jest.mocked(globalThis.fetch);
  beforeEach(() => jest.spyOn(globalThis, 'fetch').mockResolvedValue(json({ collections: [] })));

  test.each([
    [{}, 'blacklisted=false'],
    [{ verified: false, limit: 0 }, 'verified=0&blacklisted=false'],
    [
      { name: 'night birds', blacklisted: true, limit: 20, nextToken: 'a&b' },
      'name=night+birds&blacklisted=true&limit=20&next-token=a%26b',
    ],
  ])('fetchCollections sends %j as query parameters', async (options, query) => {
    await NFTService.fetchCollections(options);
    expect(String(fetch().mock.calls[0]![0]).split('?')[1]).toBe(query);
  });

  test('sends no request for an invalid address', async () => {
    const request = NFTService.fetchUserNFTs(bob.toLowerCase());
    await expect(request).rejects.toThrow('Invalid wallet address format');
    expect(fetch()).not.toHaveBeenCalled();
  });

  test('leaves out invalid rows, and only drops other invalid fields', async () => {
    const valid = { contractId: 7, tokenId: '9'.repeat(78), owner: bob, metadata: '{"name":"A"}' };
    const invalid = [
      null,
      5,
      {},
      { contractId: 'x', tokenId: '1' },
      { contractId: 7, tokenId: '-' },
    ];
    const withInvalidFields = {
      contractId: 7,
      tokenId: '1',
      owner: bob,
      metadata: { name: 'B' },
      metadataURI: {},
    };
    const rows = [...invalid, valid, withInvalidFields];
    fetch().mockResolvedValue(json({ tokens: rows, 'next-token': '' }));
    const { tokens, nextToken } = await NFTService.fetchUserNFTs(bob);
    expect(tokens.map(NFTService.getDisplayName)).toEqual(['A', 'Token #1']);
    expect(tokens[1]!.metadataURI).toBeUndefined();
    expect(nextToken).toBeUndefined();
  });

  test("an account's NFTs are only those that belong to it", async () => {
    const rows = [person('alice').address, bob, undefined].map((owner, index) => ({
      contractId: 7,
      tokenId: String(index),
      owner,
    }));
    fetch().mockImplementation(async () => json({ tokens: rows }));
    const owners = ({ tokens }: { tokens: { owner: string }[] }) => tokens.map((one) => one.owner);
    expect(owners(await NFTService.fetchUserNFTs(bob))).toEqual([bob]);
    expect(owners(await NFTService.fetchTokensByCollection(7))).toHaveLength(3);
  });

  test('rejects with a message about an error status or a timeout', async () => {
    fetch().mockResolvedValueOnce(new Response('', { status: 503, statusText: 'Busy' }));
    const busy = NFTService.fetchTokensByCollection(7);
    await expect(busy).rejects.toThrow('Failed to fetch collection tokens: 503 Busy');

    jest.useFakeTimers();
    fetch().mockImplementationOnce(
      (_url, options) =>
        new Promise((_resolve, reject) => {
          const { signal } = options!;
          signal!.addEventListener('abort', () => reject(signal!.reason));
        }),
    );
    const request = NFTService.fetchUserNFTs(bob);
    request.catch(() => {});
    await jest.advanceTimersByTimeAsync(10_000);
    jest.useRealTimers();
    await expect(request).rejects.toThrow('Request timeout: NFT fetch took too long');
  });
});

const token = (metadata: string) =>
  NFTService.transformARC72Token({ contractId: 7, tokenId: '3', owner: bob, metadata });

test.each([
  ['nothing', '', 'Token #3'],
  ['invalid JSON', '<html>', 'Token #3'],
  ['no object', 'null', 'Token #3'],
  ['an empty name', '{"name":""}', 'Token #3'],
  ['a number for a name', '{"name":5}', 'Token #3'],
  ['the maximum length', `{"name":"A"}${' '.repeat(49_988)}`, 'A'],
  ['more than the maximum length', `{"name":"A"}${' '.repeat(49_989)}`, 'Token #3'],
  ['a very long name', JSON.stringify({ name: '🐦'.repeat(5000) }), `“${'🐦'.repeat(99)}…”`],
  ['a name that reverses the text', '{"name":"A\\u202E\\nB"}', 'A B'],
])('the name of an NFT whose metadata has %s', (_, metadata, name) => {
  expect(NFTService.getDisplayName(token(metadata))).toBe(name);
});

test.each([
  ['HTTPS://Example.org/a.png', 'HTTPS://Example.org/a.png'],
  ['http://example.org', 'https://example.org'],
  ['https://', undefined],
  ['ipfs://abc', undefined],
  ['data:image/png;base64,AAAA', undefined],
  ['javascript:alert(1)', undefined],
  ['/a.png', undefined],
  [5, undefined],
])('a picture at %s loads from %s', (image, address) => {
  expect(token(JSON.stringify({ image })).imageUrl).toBe(address);
});

test('a picture with an endless address is not loaded', () => {
  const image = `https://example.org/${' '.repeat(40_000)}a.png`;
  expect(token(JSON.stringify({ image })).imageUrl).toBeUndefined();
});

test('properties of any type are formatted as text', () => {
  const deep = `${'['.repeat(10_000)}${']'.repeat(10_000)}`;
  const { length, ...texts } = NFTService.formatProperties(
    token(
      `{"properties":{"rarity":5,"shiny":true,"Hat":null,"size":{"w":1,"h":[2,3]},"x":${deep}}}`,
    ),
  ).map(({ key, value }) => `${key}=${value}`);
  expect(length).toBe(5);
  expect(Object.values(texts)).toEqual([
    'Rarity=5',
    'Shiny=true',
    'Hat=null',
    'Size=w: 1, h: 2, 3',
    'X=…',
  ]);
});

test('the metadata of many NFTs takes no more memory than its text', () => {
  setFlagsFromString('--expose-gc');
  const collectGarbage = runInNewContext('gc') as () => void;
  const usedBytes = () => {
    collectGarbage();
    return process.memoryUsage().heapUsed;
  };
  const metadata = `{"properties":{"x":[${'[],'.repeat(16_000)}0]}}`;
  const before = usedBytes();
  const tokens = Array.from({ length: 100 }, () => token(Buffer.from(metadata).toString()));
  expect(usedBytes() - before).toBeLessThan(2 * tokens.length * metadata.length);
  expect(NFTService.formatProperties(tokens[0]!)).toHaveLength(1);
});
