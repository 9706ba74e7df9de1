import { knownUsdValues, totalUsdValue } from '@/services/network/balances/assetValues';
import { AVAILABLE_NETWORKS } from '@/services/network/networks';
import type { MultiNetworkBalance } from '@/services/network/types';

// prettier-ignore
const PALETTE = ['#FF6384', '#36A2EB', '#FFCE56', '#4BC0C0', '#9966FF', '#FF9F40', '#FF6384', '#C9CBCF'];
const SMALLEST_SLICE = 0.01;

export interface Slice {
  label: string;
  /** In USD, to the cent. */
  value: number;
  color: string;
}

export type Portfolio = ReturnType<typeof portfolioOf>;

/** Valued as the home screen values it. */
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
  const kept = assets
    .map((asset) => ({ asset, value: totalUsdValue(asset.sourceBalances, perNetworkPrices) }))
    .filter(({ value }) => value >= SMALLEST_SLICE);
  const total = kept.reduce((sum, { value }) => sum + value, 0);
  return kept
    .map(({ asset: { symbol, name, assetId }, value }, place) => ({
      label: `${symbol || name || `Asset ${assetId}`} (${((value / total) * 100).toFixed(1)}%)`,
      value: Math.round(value * 100) / 100,
      color: PALETTE[place % PALETTE.length]!,
    }))
    .sort((a, b) => b.value - a.value);
}

/** The outlines in a circle of radius 1, one path for each colour: there may be thousands of slices. */
export function piePaths(slices: readonly Slice[]): Map<string, string> {
  const total = slices.reduce((sum, { value }) => sum + value, 0);
  const point = (part: number) => {
    const angle = (2 * Math.PI * part) / total;
    return `${Math.sin(angle).toFixed(4)} ${(-Math.cos(angle)).toFixed(4)}`;
  };
  const paths = new Map<string, string>();
  let start = 0;
  for (const { value, color } of slices) {
    // In two halves, since an arc that ends where it began is not drawn
    const arcs = [value / 2, value].map((part) => `A1 1 0 0 1 ${point(start + part)}`).join('');
    paths.set(color, `${paths.get(color) ?? ''}M0 0L${point(start)}${arcs}Z`);
    start += value;
  }
  return paths;
}
