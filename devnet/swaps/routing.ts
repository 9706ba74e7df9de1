import type { Chain } from '../chain/Chain.ts';
import { poolOutput, sidesFor } from '../chain/contracts/exchange.ts';
import type { Pool } from '../chain/contracts/exchange.ts';
import { pools, hasToken } from './pools.ts';

export interface Step {
  pool: Pool;
  from: number;
  to: number;
  input: bigint;
  output: bigint;
}

/** The amount is split over the legs. Each leg goes through its pools one after another. */
export interface Route {
  legs: Step[][];
  output: bigint;
  /** In percent: how much the size of the swap worsens its price */
  priceImpact: number;
}

/** In thousandths of the output: an additional pool must improve the output by more than this */
const COST_PER_POOL = 1n;

/** Finds the best route: through one pool, split over all pools of the pair, or through two pools in a row. */
export function findRoute(chain: Chain, from: number, to: number, amount: bigint) {
  if (from === to) return undefined;
  const all = pools(chain);
  const first = all.filter((pool) => hasToken(pool, from));
  const direct = first.filter((pool) => hasToken(pool, to));
  const twoHopPaths = first.flatMap((pool) => {
    const between = sidesFor(pool, from)[1].token;
    const second = all.filter(
      (next) => between !== to && hasToken(next, between) && hasToken(next, to),
    );
    return second.map((next) => [pool, next]);
  });
  const candidates = [
    ...direct.map((pool) => [quotePath([pool], from, amount)]),
    ...(direct.length > 1 ? [splitOverPools(direct, from, amount)] : []),
    ...twoHopPaths.map((path) => [quotePath(path, from, amount)]),
  ];
  const score = ({ legs, output }: Route) =>
    output * (1000n - COST_PER_POOL * BigInt(legs.flat().length));
  const routes = candidates.map(routeOf).filter(({ output }) => output > 0n);
  return routes.sort((a, b) => Number(score(b) - score(a)))[0];
}

function quotePath(path: Pool[], from: number, input: bigint): Step[] {
  const [pool, ...rest] = path;
  if (!pool) return [];
  const to = sidesFor(pool, from)[1].token;
  const output = poolOutput(pool, from, input);
  return [{ pool, from, to, input, output }, ...quotePath(rest, to, output)];
}

/** Splits the amount in proportion to the pools' reserves. */
function splitOverPools(among: Pool[], from: number, amount: bigint): Step[][] {
  let reserves = among.reduce((sum, pool) => sum + sidesFor(pool, from)[0].reserve, 0n);
  return among.map((pool) => {
    const { reserve } = sidesFor(pool, from)[0];
    const share = (amount * reserve) / reserves;
    amount -= share;
    reserves -= reserve;
    return quotePath([pool], from, share);
  });
}

function routeOf(legs: Step[][]): Route {
  const kept = ({ pool, from, input }: Step) => {
    const { reserve } = sidesFor(pool, from)[0];
    return Number(reserve) / Number(reserve + input);
  };
  return {
    legs,
    output: legs.reduce((sum, leg) => sum + leg.at(-1)!.output, 0n),
    priceImpact: 100 * (1 - legs[0]!.reduce((share, step) => share * kept(step), 1)),
  };
}
