/*
 * Prices what an account sends by finding the matching holding on the given network and valuing it
 * at that network's prices.
 */
import { holdingUsdValue } from '@/services/network/balances/assetValues';
import type { NetworkId } from '@/services/network/networks';
import type { Sent } from '@/services/transactions/review/cost';
import { useMultiNetworkBalance } from '@/stores/walletStore';

/** Returns the value in USD of what an account sends, or 0 if no price is known. */
export function useWorth(accountId = '', networkId?: NetworkId): (sent: Sent) => number {
  const { balance } = useMultiNetworkBalance(accountId);
  // Empty until a balance is there, so the returned function then gives 0.
  const sources = balance?.assets.flatMap((asset) => asset.sourceBalances) ?? [];
  return ({ token, amount, includesRemainder }) => {
    const held = sources.find(
      (source) => source.networkId === networkId && source.balance.assetId === token.id,
    );
    if (!balance || !held) return 0;
    // With the remainder included, the whole holding is priced and `amount` is ignored.
    const sent = includesRemainder ? held.balance : { ...held.balance, amount };
    return holdingUsdValue({ ...held, balance: sent }, balance.perNetworkPrices);
  };
}
