import { getApplicationAddress } from 'algosdk';
import { mintCoins, giveAsset, TREASURY } from '../actions.ts';
import type { Chain } from '../chain/Chain.ts';
import { decodePool, encodePool, poolKey, sidesFor } from '../chain/contracts/exchange.ts';
import type { Pool, Side } from '../chain/contracts/exchange.ts';
import { mintToken } from '../contractActions.ts';
import { token } from '../tokens.ts';

/** The application with all pools, on both networks */
export const EXCHANGE = 40500000;
export const EXCHANGE_ADDRESS = getApplicationAddress(EXCHANGE).toString();

export const pools = (chain: Chain): Pool[] =>
  chain.ledger.globals
    .of(EXCHANGE)
    .values()
    .map((bytes, i) => decodePool(i + 1, bytes as Uint8Array));

export const hasToken = (pool: Pool, id: number) => pool.sides.some((side) => side.token === id);

function save({ ledger }: Chain, pool: Pool): void {
  ledger.globals.of(EXCHANGE).set(poolKey(pool.id), encodePool(pool));
  ledger.journal.commit();
}

/** Creates a pool with two reserves, and funds the exchange with them. */
export function createPool(chain: Chain, dex: string, reserves: [number, bigint][]): void {
  if (!chain.ledger.apps.has(EXCHANGE))
    chain.deploy({ contract: 'exchange', creator: TREASURY, id: EXCHANGE });
  const sides = reserves.map(([id, reserve]): Side => {
    const isArc200 = token(chain, id) !== undefined;
    if (isArc200) mintToken(chain, id, EXCHANGE_ADDRESS, reserve);
    else if (id === 0) mintCoins(chain, EXCHANGE_ADDRESS, reserve);
    else giveAsset(chain, id, EXCHANGE_ADDRESS, reserve);
    return { token: id, isArc200, reserve };
  });
  save(chain, { id: pools(chain).length + 1, dex, sides: sides as Pool['sides'] });
}

/** Changes a token's price in all its pools. Only ever reduces a reserve, so that the exchange can still pay. */
export function movePrice(chain: Chain, id: number, factor: number): void {
  const millionths = BigInt(Math.round(1e6 * Math.min(factor, 1 / factor)));
  for (const pool of pools(chain).filter((pool) => hasToken(pool, id))) {
    const scarcer = sidesFor(pool, id)[factor > 1 ? 0 : 1];
    scarcer.reserve = (scarcer.reserve * millionths) / 1_000_000n;
    save(chain, pool);
  }
}

/** For the coin, an asset or an ARC-200 token. */
export function getTokenParams(chain: Chain, id: number) {
  const { coin } = chain.network;
  if (id === 0) return { name: coin, symbol: coin, decimals: 6 };
  const asset = chain.ledger.assets.get(id);
  const { name = '', decimals = 0 } = asset ?? token(chain, id) ?? {};
  return { name, symbol: asset?.unitName ?? token(chain, id)?.symbol ?? '', decimals };
}

export const inWholeTokens = (chain: Chain, id: number, amount: bigint): number =>
  Number(amount) / 10 ** getTokenParams(chain, id).decimals;
