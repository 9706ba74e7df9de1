import { createAsset, fund, giveAsset, pay, rekey } from '../actions.ts';
import { SECONDS_PER_ROUND } from '../chain/Chain.ts';
import type { Chain } from '../chain/Chain.ts';
import {
  createCollection,
  createGuestbook,
  createToken,
  mintNft,
  mintToken,
  sendToken,
} from '../contractActions.ts';
import {
  algorandAssets,
  alice,
  artwork,
  bob,
  ONE_COIN,
  collections,
  payments,
  people,
  savings,
  tokens,
  zunAssets,
} from './inhabitants.ts';
import type { SeededAsset } from './inhabitants.ts';
import { person } from '../people.ts';
import type { World } from '../world.ts';

const DAY = 24 * 3600;

/** The id of the sample application on both networks */
export const GUESTBOOK = 40400000;

/** Creates the accounts and their history of three months. */
export function seedPeople(world: World): void {
  const { zun, algorand } = world.chains;
  const chains = [zun, algorand];
  const { clock } = zun;
  const now = clock();
  for (const chain of chains) {
    chain.lastRoundTime = now - 90 * DAY;
    advanceTo(chain, chain.lastRoundTime);
  }
  for (const { address } of Object.values(people)) {
    fund(zun, address, 1_000n * ONE_COIN, { note: 'Welcome' });
    fund(algorand, address, 250n * ONE_COIN, { note: 'Welcome' });
  }
  seedAssets(zun, zunAssets);
  seedAssets(algorand, algorandAssets);
  for (const { holdings, ...token } of tokens) {
    const id = createToken(zun, token);
    for (const [name, amount] of Object.entries(holdings))
      mintToken(zun, id, person(name).address, amount);
  }
  for (const { id, name, owners } of collections) {
    createCollection(zun, { id, name });
    world.tokens.zun.set(id, { verified: name === 'Harbour Lights' });
    owners.forEach((owner, i) => mintNft(world, id, owner, artwork(name, i + 1)));
  }
  for (const chain of chains) {
    createGuestbook(chain, GUESTBOOK);
    rekey(chain, savings, alice);
    for (const [daysAgo, from, to, amount, note] of payments) {
      advanceTo(chain, now - daysAgo * DAY);
      pay(chain, from, to, amount, { note });
    }
  }
  sendToken(zun, 420069, bob, alice, 150_000_000n, { note: 'Lunch' });
  for (const chain of chains) {
    advanceTo(chain, now);
    chain.clock = clock;
  }
}

/** Sets a chain's clock, and adds the rounds until then. */
function advanceTo(chain: Chain, time: number): void {
  chain.clock = () => time;
  chain.advance(Math.ceil((time - chain.lastRoundTime) / SECONDS_PER_ROUND));
}

function seedAssets(chain: Chain, assets: SeededAsset[]): void {
  for (const { holdings, ...asset } of assets) {
    const id = createAsset(chain, asset);
    for (const [name, amount] of Object.entries(holdings))
      giveAsset(chain, id, person(name).address, amount);
  }
}
