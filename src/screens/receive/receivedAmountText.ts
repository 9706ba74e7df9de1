import type { ReceiveRouteParams } from '@/navigation/routes';
import { totalAmount } from '@/services/network/balances/assetValues';
import { symbolOf } from '@/services/network/tokens/symbolOf';
import type { MultiNetworkBalance, SourceBalance } from '@/services/network/types';
import { formatExactAmount } from '@/utils/numbers/formatting';

/** How much of the asset, or of it and its twins, is in the balance. */
export function receivedAmountText(
  balance: MultiNetworkBalance | undefined,
  { assetId, networkId, withTwins }: NonNullable<ReceiveRouteParams['asset']>,
  name?: string,
): string {
  const isAsset = (source: SourceBalance) =>
    source.networkId === networkId && source.balance.assetId === assetId;
  const row = balance?.assets.find(({ sourceBalances }) => sourceBalances.some(isAsset));
  const held = row?.sourceBalances.filter((source) => withTwins || isAsset(source)) ?? [];
  const { amount, decimals, isKnown } = totalAmount(held);
  const isAnswered = !!balance?.sourceNetworks.includes(networkId);
  const symbol = symbolOf((withTwins ? row : held[0]?.balance) ?? { name }, '');
  const text = isAnswered && isKnown ? formatExactAmount(amount, decimals) : '--';
  return `${text} ${symbol}`.trim();
}
