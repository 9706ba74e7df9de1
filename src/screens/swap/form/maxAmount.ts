import { findHolding } from '@/screens/swap/tokens/tokenList';
import { NetworkId } from '@/services/network/networks';
import type { AccountBalance } from '@/services/network/types';

const FEE_RESERVE = 100_000n;
/** How much each opt-in to an asset or an application adds to the minimum balance. */
const MIN_BALANCE_PER_OPT_IN = 100_000n;

/** The most that can be sold. For the coin, the minimum balance after the swap and the fees are subtracted. */
export function maxAmount(
  balance: AccountBalance,
  swap: { networkId: NetworkId; inputId: number; outputId?: number },
): bigint {
  const { networkId, inputId, outputId } = swap;
  if (inputId !== 0) return findHolding(balance, inputId)?.amount ?? 0n;
  const isOutputHeld = outputId !== undefined && findHolding(balance, outputId) !== undefined;
  // On Algorand the account opts in to the application of the swap aggregator
  const optIns = (isOutputHeld ? 0n : 1n) + (networkId === NetworkId.ALGORAND_MAINNET ? 1n : 0n);
  const max = balance.amount - balance.minBalance - FEE_RESERVE - optIns * MIN_BALANCE_PER_OPT_IN;
  return max > 0n ? max : 0n;
}
