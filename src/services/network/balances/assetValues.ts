import type { NetworkId } from '@/services/network/networks';
import type {
  AccountBalance,
  AssetBalance,
  MultiNetworkBalance,
  SourceBalance,
} from '@/services/network/types';

export type NativePrices = MultiNetworkBalance['perNetworkPrices'];

/** Whole tokens. A holding whose decimals nobody knows counts for nothing. */
export function wholeTokens({ amount, decimals, decimalsUnknown }: AssetBalance): number {
  return decimalsUnknown ? 0 : Number(amount) / 10 ** decimals;
}

/** In USD, 0 when no price is known. */
export function usdValue({ networkId, balance }: SourceBalance, nativePrices: NativePrices) {
  const price = balance.assetId === 0 ? nativePrices[networkId] : Number(balance.usdValue);
  return price ? wholeTokens(balance) * price : 0;
}

export function totalUsdValue(sources: readonly SourceBalance[], nativePrices: NativePrices) {
  return sources.reduce((sum, source) => sum + usdValue(source, nativePrices), 0);
}

/** What an address holds on each network, in USD. */
export function networkUsdValues({ assets, perNetworkPrices }: MultiNetworkBalance) {
  const values: Record<NetworkId, number> = { 'zun-mainnet': 0, 'algorand-mainnet': 0 };
  for (const { sourceBalances } of assets) {
    for (const source of sourceBalances) {
      values[source.networkId] += usdValue(source, perNetworkPrices);
    }
  }
  return values;
}

/** The same for a balance of one network alone. */
export function accountUsdValue(
  { amount, assets, zunPrice, algoPrice }: AccountBalance,
  networkId: NetworkId,
): number {
  const coin: AssetBalance = { assetId: 0, amount, decimals: 6, assetType: 'asa' };
  const sources = [coin, ...assets].map((balance) => ({ networkId, balance }));
  return totalUsdValue(sources, { [networkId]: zunPrice || algoPrice });
}

/** Twins may be divided differently: the sum is in the finest of their units. */
export function totalAmount(sources: readonly SourceBalance[]) {
  const known = sources.map(({ balance }) => balance).filter((twin) => !twin.decimalsUnknown);
  const decimals = Math.max(0, ...known.map((twin) => twin.decimals));
  const amount = known.reduce(
    (sum, twin) => sum + twin.amount * 10n ** BigInt(decimals - twin.decimals),
    0n,
  );
  return { amount, decimals, isKnown: known.length > 0 || sources.length === 0 };
}
