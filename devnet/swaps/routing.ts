import type { Chain } from '../chain/Chain.ts';
import { poolOutput, sidesFor } from '../chain/contracts/exchange.ts';
import type { Pool } from '../chain/contracts/exchange.ts';
import { pools, trades } from './pools.ts';

export interface Step {
  pool: Pool;
  from: number;
  to: number;
  input: bigint;
  output: bigint;
}

/** The way of a swap: legs side by side, each with its steps one after the other. */
export interface Route {
  legs: Step[][];
  output: bigint;
  /** Percent by which the swap's own size worsens its price */
  priceImpact: number;
}

/** Every further pool must bring this many thousandths more */
const WORTH_A_POOL = 1n;

/** The best of one pool, all pools of the pair at once, and two pools in a row. */
export function findRoute(chain: Chain, from: number, to: number, amount: bigint) {
  if (from === to) return undefined;
  const all = pools(chain);
  const first = all.filter((pool) => trades(pool, from));
  const direct = first.filter((pool) => trades(pool, to));
  const inARow = first.flatMap((pool) => {
    const between = sidesFor(pool, from)[1].token;
    const second = all.filter(
      (next) => between !== to && trades(next, between) && trades(next, to),
    );
    return second.map((next) => [pool, next]);
  });
  const ways = [
    ...direct.map((pool) => [follow([pool], from, amount)]),
    ...(direct.length > 1 ? [split(direct, from, amount)] : []),
    ...inARow.map((path) => [follow(path, from, amount)]),
  ];
  const worth = ({ legs, output }: Route) =>
    output * (1000n - WORTH_A_POOL * BigInt(legs.flat().length));
  const routes = ways.map(routeOf).filter(({ output }) => output > 0n);
  return routes.sort((a, b) => Number(worth(b) - worth(a)))[0];
}

function follow(path: Pool[], from: number, input: bigint): Step[] {
  const [pool, ...rest] = path;
  if (!pool) return [];
  const to = sidesFor(pool, from)[1].token;
  const output = poolOutput(pool, from, input);
  return [{ pool, from, to, input, output }, ...follow(rest, to, output)];
}

/** Each pool gets as large a share as it has of the reserves. */
function split(among: Pool[], from: number, amount: bigint): Step[][] {
  let reserves = among.reduce((sum, pool) => sum + sidesFor(pool, from)[0].reserve, 0n);
  return among.map((pool) => {
    const { reserve } = sidesFor(pool, from)[0];
    const share = (amount * reserve) / reserves;
    amount -= share;
    reserves -= reserve;
    return follow([pool], from, share);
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
