import { mintCoins } from '../actions.ts';
import type { NetworkKey } from '../networks.ts';
import { aggregator } from '../swaps/deflex.ts';
import { createPool, getTokenParams } from '../swaps/pools.ts';
import { ownAddress } from '../swaps/snowball.ts';
import type { World } from '../world.ts';
import { ONE_COIN } from './inhabitants.ts';

/** The price in its pool of a token that has no price elsewhere */
const UNKNOWN_PRICE = 0.05;

/**
 * The exchange, the token that the pool trades against the coin, and the value of each reserve in USD. USDC has two
 * pools, so that large swaps are split. Swaps between two tokens go through the coin.
 */
const pools: Record<NetworkKey, [string, number, number][]> = {
  zun: [
    ['harbour', 302190, 4_200],
    ['tide', 302190, 2_100],
    ['harbour', 302189, 2_100],
    ['tide', 40152679, 420],
    ['tide', 395614, 840],
    ['tide', 413153, 840],
    ['harbour', 420069, 1_700],
    ['tide', 40200001, 310],
  ],
  algorand: [
    ['Lagoon', 31566704, 8_400],
    ['Reef', 31566704, 4_200],
    ['Reef', 230946361, 880],
    ['Lagoon', 2144886520, 2_100],
    ['Lagoon', 2591862562, 1_700],
  ],
};

export function seedPools({ chains, tokens }: World): void {
  for (const chain of Object.values(chains)) {
    const { key } = chain.network;
    const reserve = (id: number, usd: number): [number, bigint] => {
      const whole = Math.round(usd / (tokens[key].get(id)?.price ?? UNKNOWN_PRICE));
      return [id, BigInt(whole) * 10n ** BigInt(getTokenParams(chain, id).decimals)];
    };
    for (const [dex, id, usd] of pools[key])
      createPool(chain, dex, [reserve(0, usd), reserve(id, usd)]);
  }
  // The providers pay the fees of their own transactions
  mintCoins(chains.algorand, aggregator.address, 1_000n * ONE_COIN);
  mintCoins(chains.zun, ownAddress, 1_000n * ONE_COIN);
}
