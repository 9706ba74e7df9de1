import type { RouteHop, RoutePool, SwapRoute, SwapToken } from '@/services/swap/types';

export interface RouteStep {
  pool: RoutePool;
  hopIndex: number;
  poolIndex: number;
  /** Between two hops, a token is only known if the provider names it. */
  tokenIn?: SwapToken;
  tokenOut?: SwapToken;
}

const hopsOf = (route: SwapRoute): RouteHop[] =>
  route.type === 'direct' ? [{ pools: route.pools ?? [] }] : (route.hops ?? []);

/** Lists all pools of the route. The pools of a hop share its amount, and all trade the same two tokens. */
export function routeSteps(route: SwapRoute, input: SwapToken, output: SwapToken): RouteStep[] {
  return hopsOf(route).flatMap((hop, hopIndex, { length }) =>
    hop.pools.map((pool, poolIndex) => ({
      pool,
      hopIndex,
      poolIndex,
      tokenIn: hopIndex === 0 ? input : hop.inputToken,
      tokenOut: hopIndex === length - 1 ? output : hop.outputToken,
    })),
  );
}

export function getRouteLabel(route: SwapRoute): string {
  const pools = hopsOf(route).flatMap((hop) => hop.pools);
  const names = [...new Set(pools.map(({ dex }) => dex.toUpperCase()))].join(', ');
  if (route.type === 'direct' && pools.length === 1) return `Direct (${names})`;
  const count = pools.length || route.totalPools;
  if (count === 0) return '-';
  return `${count} ${count === 1 ? 'pool' : 'pools'}${names && ` via ${names}`}`;
}
