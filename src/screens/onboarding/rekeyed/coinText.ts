/*
 * Turns an account's balance and its number of assets into the texts that the rows and the preview
 * share.
 */
import type { DiscoveredAuthAccount } from '@/services/accounts/discovery/discoveredAccounts';
import { formatCoinsWithSymbol } from '@/services/network/formatCoinsWithSymbol';
import { formatFixed, formatNativeBalance } from '@/utils/numbers/formatting';

/**
 * In base units, of which a coin has 1_000_000, so this is 0.001 coins.
 */
const MIN_SHOWN = 1_000n;

/** The account's coin balance, with this number of decimals. */
export function coinText({ balance, networkId }: DiscoveredAuthAccount, decimals: number): string {
  // The limit holds for any number of decimals: 999n gives '< 0.001' even with six.
  const amount =
    balance < MIN_SHOWN
      ? `< ${formatFixed(0.001, 3)}`
      : formatNativeBalance(balance, undefined, { decimals, showTrailingZeros: true });
  return formatCoinsWithSymbol(amount, networkId);
}

export const assetText = (count: number) => `${count} asset${count === 1 ? '' : 's'}`;
