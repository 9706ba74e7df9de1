import { knownUsdValues, totalUsdValue } from '@/services/network/balances/assetValues';
import { AVAILABLE_NETWORKS } from '@/services/network/networks';
import type { MultiNetworkBalance } from '@/services/network/types';
import { formatFixed } from '@/utils/numbers/formatting';

// prettier-ignore
const PALETTE = ['#FF6384', '#36A2EB', '#FFCE56', '#4BC0C0', '#9966FF', '#FF9F40', '#FF6384', '#C9CBCF'];
const MIN_SLICE_VALUE = 0.01;

export interface Slice {
  label: string;
  /** In USD, to the cent. */
  value: number;
  color: string;
}

export type Portfolio = ReturnType<typeof portfolioOf>;

/** Uses the same values as the home screen. */
export function portfolioOf(balance: MultiNetworkBalance) {
  const { total, isIncomplete, perNetwork } = knownUsdValues(balance);
  return {
    total,
    isIncomplete,
    assetCount: balance.assets.length,
    activeNetworks: balance.sourceNetworks.length,
    networks: AVAILABLE_NETWORKS.flatMap((networkId) => {
      const amount = balance.perNetworkAmounts[networkId];
      if (amount === undefined) return [];
      const held = balance.assets.filter(({ sourceBalances }) =>
        sourceBalances.some((source) => source.networkId === networkId),
      );
      return { networkId, amount, assetCount: held.length, value: perNetwork[networkId] };
    }),
    slices: slicesOf(balance),
  };
}

function slicesOf({ assets, perNetworkPrices }: MultiNetworkBalance): Slice[] {
  const visible = assets
    .map((asset) => ({ asset, value: totalUsdValue(asset.sourceBalances, perNetworkPrices) }))
    .filter(({ value }) => value >= MIN_SLICE_VALUE);
  const total = visible.reduce((sum, { value }) => sum + value, 0);
  return visible
    .map(({ asset: { symbol, name, assetId }, value }, index) => ({
      label: `${symbol || name || `Asset ${assetId}`} (${formatFixed((value / total) * 100, 1)}%)`,
      value: Math.round(value * 100) / 100,
      color: PALETTE[index % PALETTE.length]!,
    }))
    .sort((a, b) => b.value - a.value);
}

/**
 * The outlines of the slices in a circle of radius 1. Slices of the same colour share a path, because there may be
 * thousands.
 */
export function piePaths(slices: readonly Slice[]): Map<string, string> {
  const total = slices.reduce((sum, { value }) => sum + value, 0);
  const point = (fraction: number) => {
    const angle = (2 * Math.PI * fraction) / total;
    return `${Math.sin(angle).toFixed(4)} ${(-Math.cos(angle)).toFixed(4)}`;
  };
  const paths = new Map<string, string>();
  let start = 0;
  for (const { value, color } of slices) {
    // Two arcs per slice, because a single arc that ends where it starts is not drawn
    const arcs = [value / 2, value]
      .map((fraction) => `A1 1 0 0 1 ${point(start + fraction)}`)
      .join('');
    paths.set(color, `${paths.get(color) ?? ''}M0 0L${point(start)}${arcs}Z`);
    start += value;
  }
  return paths;
}
