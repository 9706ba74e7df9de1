import { holdingOf } from '@/screens/swap/tokens/tokenList';
import { NetworkId } from '@/services/network/networks';
import type { AccountBalance } from '@/services/network/types';

const FOR_FEES = 100_000n;
/** What each asset and each application adds to an account's minimum balance. */
const SLOT = 100_000n;

/** The most that can be sold. Of the coin, what the account needs during and after the swap stays. */
export function maxAmount(
  balance: AccountBalance,
  swap: { networkId: NetworkId; inputId: number; outputId?: number },
): bigint {
  const { networkId, inputId, outputId } = swap;
  if (inputId !== 0) return holdingOf(balance, inputId)?.amount ?? 0n;
  const isOutputHeld = outputId !== undefined && holdingOf(balance, outputId) !== undefined;
  // The aggregator has the account join its application
  const slots = (isOutputHeld ? 0n : 1n) + (networkId === NetworkId.ALGORAND_MAINNET ? 1n : 0n);
  const free = balance.amount - balance.minBalance - FOR_FEES - slots * SLOT;
  return free > 0n ? free : 0n;
}
