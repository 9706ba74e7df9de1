import { formatCoinsWithSymbol } from '@/services/network/formatCoinsWithSymbol';
import type { NetworkId } from '@/services/network/networks';
import { formatNativeBalance } from '@/utils/numbers/formatting';

const withOneDecimal = (amount: bigint | number) =>
  formatNativeBalance(amount, undefined, { decimals: 1 });

/** `cost` is in base units, by default what the networks require for each asset. */
export const optInCostText = (networkId: NetworkId, cost = 100_000n): string =>
  `Opting in requires ${formatCoinsWithSymbol(cost, networkId, withOneDecimal)} to be locked for minimum balance`;
