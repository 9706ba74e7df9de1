import type { NewAsset } from '../actions.ts';
import { person } from '../people.ts';
import type { Person } from '../people.ts';

/**
 * The accounts on the devnet; `GET /` lists them with their recovery phrases.
 *
 *   alice    has some of everything, and a history of three months
 *   bob      sends alice tokens, and lets her claim some more
 *   carol    created most of the NFTs, and approved more tokens for alice than she has
 *   dave     has only coins, and no name
 *   savings  is rekeyed to alice on both networks
 */
const names = ['alice', 'bob', 'carol', 'dave', 'savings'] as const;
export const people = Object.fromEntries(names.map((name) => [name, person(name)])) as Record<
  (typeof names)[number],
  Person
>;
export const alice = people.alice.address;
export const bob = people.bob.address;
export const carol = people.carol.address;
export const savings = people.savings.address;

export const ONE_COIN = 1_000_000n;

export type Holdings = Partial<Record<keyof typeof people, bigint>>;
export type SeededAsset = NewAsset & { holdings: Holdings };

const asset = (
  id: number,
  name: string,
  unitName: string,
  decimals: number,
  total: bigint,
  holdings: Holdings,
): SeededAsset => ({ id, name, unitName, decimals, total, holdings });

const LARGE_SUPPLY = 10n ** 16n;

export const zunAssets = [
  asset(302189, 'Aramid ALGO', 'aALGO', 6, LARGE_SUPPLY, { alice: 88_120_000n, bob: 12_000_000n }),
  asset(302190, 'Aramid USDC', 'aUSDC', 6, LARGE_SUPPLY, { alice: 75_250_000n, bob: 310_000_000n }),
  asset(302193, 'Aramid ETH', 'aETH', 6, LARGE_SUPPLY, { alice: 42_001n }),
  asset(40152679, 'Power', 'POW', 6, LARGE_SUPPLY, { bob: 5_000_000n }),
  asset(40266690, 'UNIT', 'UNIT', 8, LARGE_SUPPLY, { alice: 1_050_000_000n, carol: 7n }),
  asset(40300001, 'Harbour Ferry Ticket', 'FERRY', 0, 500n, { alice: 4n, carol: 11n }),
  asset(40300002, 'Milliard Dust', 'MDUST', 18, 2n ** 64n - 1n, {
    alice: 1_234_567_890_123_456_789n,
  }),
];

export const algorandAssets = [
  asset(31566704, 'USDC', 'USDC', 6, LARGE_SUPPLY, { alice: 120_500_000n, bob: 2_000_000n }),
  asset(230946361, 'Gems', 'GEMS', 6, LARGE_SUPPLY, { alice: 900_000_000n }),
  asset(401752010, 'Blapu', 'BLAPU', 0, 21_000_000n, { alice: 1_200n }),
  asset(2144886520, 'ZUN', 'ZUN', 6, LARGE_SUPPLY, { alice: 350_000_000n, carol: 1_000_000n }),
  asset(2591862562, 'UNIT', 'UNIT', 8, LARGE_SUPPLY, { alice: 250_000_000n }),
  asset(3100000001, 'Nineteen', 'XIX', 19, 2n ** 64n - 1n, { alice: 10_000_000_000_000_000_001n }),
];

export const tokens = [
  {
    id: 413153,
    name: 'Aramid ALGO',
    symbol: 'aAlgo',
    decimals: 6,
    holdings: { alice: 15_000_000n },
  },
  {
    id: 395614,
    name: 'Aramid USDC',
    symbol: 'aUSDC',
    decimals: 6,
    holdings: { alice: 42_000_000n },
  },
  { id: 420069, name: 'UNIT', symbol: 'UNIT', decimals: 8, holdings: { bob: 900_000_000n } },
];

/** Past payments: days ago, sender, receiver, amount and note. */
export const payments: [number, string, string, bigint, string?][] = [
  [84, bob, alice, 25n * ONE_COIN, 'For the paint'],
  [71, alice, carol, 12_500_000n, 'Frames'],
  [52, alice, savings, 100n * ONE_COIN],
  [33, carol, alice, 3_141_592n, 'Pi day, late'],
  [20, bob, alice, 1n],
  [9, alice, bob, 7_250_000n, 'Ferry'],
  [2, bob, alice, 18n * ONE_COIN, 'Thanks ⛵'],
];

export const collections = [
  {
    id: 40400001,
    name: 'Harbour Lights',
    owners: [alice, alice, alice, bob, carol, carol, carol, carol],
  },
  { id: 40400002, name: 'Night Birds', owners: [alice, bob, bob, carol, carol, carol] },
];

/** An NFT's metadata */
export const artwork = (collection: string, number: number) => ({
  name: `${collection} #${number}`,
  description: `Number ${number} of ${collection}`,
  image: `/pictures/${encodeURIComponent(`${collection} ${number}`)}`,
  properties: { Mood: ['calm', 'bright', 'stormy'][number % 3], Rarity: number },
});
