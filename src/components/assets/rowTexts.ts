import {
  knownValue,
  type NativePrices,
  totalAmount,
} from '@/services/network/balances/assetValues';
import { shortNetworkName } from '@/services/network/networks';
import { hasLookalikeName } from '@/services/network/tokens/lookalikeNames';
import type { MultiNetworkAssetBalance } from '@/services/network/types';
import type { AssetNetworkFilter } from '@/stores/wallet/types';
import { formatAssetBalance, formatCurrency } from '@/utils/numbers/formatting';
import { filterByNetwork } from './listedAssets';

const unknown = '--';
const moreThan = '> ';

/** The texts of an asset's row, for the networks that the filter includes. */
export function rowTexts(
  asset: MultiNetworkAssetBalance,
  nativePrices: NativePrices,
  filter: AssetNetworkFilter,
) {
  const { assetId, name, unitName, symbol, sourceBalances, primaryNetwork } = asset;
  const sources = filterByNetwork(sourceBalances, filter);
  const { amount, decimals, isKnown } = totalAmount(sources);
  const { value, isPartial } = knownValue(sources, nativePrices);
  const networks = new Set(sources.map(({ networkId }) => networkId));
  return {
    name: name || unitName || symbol || `Asset ${assetId}`,
    symbol: symbol || unitName || String(assetId),
    /** Only if the name looks like that of another token. */
    id: hasLookalikeName(asset) ? `ID ${assetId}` : undefined,
    amount: isKnown ? formatAssetBalance(amount, decimals) : unknown,
    value: value > 0 ? `${isPartial ? moreThan : ''}${formatCurrency(value)}` : unknown,
    networks: networks.size > 0 ? [...networks] : [primaryNetwork],
  };
}

export type RowTexts = ReturnType<typeof rowTexts>;

/** The accessibility label of the row. */
export function rowLabel({ name, id, symbol, amount, value, networks }: RowTexts): string {
  const where = networks.map(shortNetworkName).join(' and ');
  const balance = amount === unknown ? 'amount unknown' : `${amount} ${symbol}`;
  const price = value === unknown ? 'no price' : value.replace(moreThan, 'more than ');
  return [name, id, balance, price, where].filter(Boolean).join(', ');
}
