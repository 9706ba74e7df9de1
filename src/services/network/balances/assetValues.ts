import { AVAILABLE_NETWORKS, type NetworkId } from '@/services/network/networks';
import type { AssetBalance, MultiNetworkBalance, SourceBalance } from '@/services/network/types';

export type NativePrices = MultiNetworkBalance['perNetworkPrices'];

/** The amount in whole tokens, or 0 when the decimals are unknown. */
export function wholeTokens({ amount, decimals, decimalsUnknown }: AssetBalance): number {
  return decimalsUnknown ? 0 : Number(amount) / 10 ** decimals;
}

/** 0 when the price is unknown. */
export function holdingUsdValue({ networkId, balance }: SourceBalance, nativePrices: NativePrices) {
  const price = balance.assetId === 0 ? nativePrices[networkId] : Number(balance.usdValue);
  return price ? wholeTokens(balance) * price : 0;
}

export function totalUsdValue(sources: readonly SourceBalance[], nativePrices: NativePrices) {
  return sources.reduce((sum, source) => sum + holdingUsdValue(source, nativePrices), 0);
}

/** The USD value of an asset and its twins. `isPartial` means that a twin with a balance has no known price. */
export function knownValue(sources: readonly SourceBalance[], nativePrices: NativePrices) {
  const value = totalUsdValue(sources, nativePrices);
  const isPartial = sources.some(
    (source) => source.balance.amount > 0n && holdingUsdValue(source, nativePrices) === 0,
  );
  // The app would show "more than less than a cent"
  return isPartial && value < 0.01 ? { value: 0, isPartial } : { value, isPartial };
}

/** The total USD value on each network. */
export function networkUsdValues({ assets, perNetworkPrices }: MultiNetworkBalance) {
  const values: Record<NetworkId, number> = { 'zun-mainnet': 0, 'algorand-mainnet': 0 };
  for (const { sourceBalances } of assets) {
    for (const source of sourceBalances) {
      values[source.networkId] += holdingUsdValue(source, perNetworkPrices);
    }
  }
  return values;
}

export interface KnownValue {
  /** In USD. Undefined while no value is known. */
  total?: number;
  /** The real total may be higher. */
  isIncomplete: boolean;
  perNetwork: Partial<Record<NetworkId, number>>;
}

/** The USD values to show to the user. Unlike in `networkUsdValues`, an unknown value is undefined and not 0. */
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

/** The sum of the twins' amounts, in the base units of the twin with the most decimals. */
export function totalAmount(sources: readonly SourceBalance[]) {
  const known = sources.map(({ balance }) => balance).filter((twin) => !twin.decimalsUnknown);
  const decimals = Math.max(0, ...known.map((twin) => twin.decimals));
  const amount = known.reduce(
    (sum, twin) => sum + twin.amount * 10n ** BigInt(decimals - twin.decimals),
    0n,
  );
  // Nobody knows the decimals of an asset that its creator has deleted, but nothing is nothing
  const isZero = sources.every(({ balance }) => balance.amount === 0n);
  return { amount, decimals, isKnown: known.length > 0 || isZero };
}
