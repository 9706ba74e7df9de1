import { AVAILABLE_NETWORKS, type NetworkId } from '@/services/network/networks';
import type { AssetBalance, MultiNetworkBalance, SourceBalance } from '@/services/network/types';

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

/** What is known of the worth of an asset and its twins, in USD. Twins are worth the same: a price can only be missing. */
export function knownValue(sources: readonly SourceBalance[], nativePrices: NativePrices) {
  const value = totalUsdValue(sources, nativePrices);
  const isPartial = sources.some(
    (source) => source.balance.amount > 0n && usdValue(source, nativePrices) === 0,
  );
  // "More than less than a cent" tells nobody anything
  return isPartial && value < 0.01 ? { value: 0, isPartial } : { value, isPartial };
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

export interface KnownValue {
  /** In USD; absent while nothing of it is known. */
  total?: number;
  /** There is more than the total tells. */
  isIncomplete: boolean;
  perNetwork: Partial<Record<NetworkId, number>>;
}

/** The same for people, who must not take what nobody could tell for nothing. */
export function knownUsdValues(balance: MultiNetworkBalance): KnownValue {
  const values = networkUsdValues(balance);
  const { perNetworkAmounts, incompleteNetworks = [] } = balance;
  const isUnknown = (id: NetworkId) =>
    perNetworkAmounts[id] === undefined || (values[id] === 0 && incompleteNetworks.includes(id));
  const known = AVAILABLE_NETWORKS.filter((id) => !isUnknown(id));
  const total = known.reduce((sum, id) => sum + values[id], 0);
  const isIncomplete = known.length < AVAILABLE_NETWORKS.length || incompleteNetworks.length > 0;
  return {
    total: isIncomplete && total === 0 ? undefined : total,
    isIncomplete,
    perNetwork: Object.fromEntries(known.map((id) => [id, values[id]])),
  };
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
