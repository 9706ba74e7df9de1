import { showDialog } from '@/platform/dialogs/dialogs';
import { formatCoinsWithSymbol } from '@/services/network/formatCoinsWithSymbol';
import type { NetworkId } from '@/services/network/networks';
import { HigherFeeError } from '@/services/transactions/create/fees';
import { findCause } from '@/utils/errors/errorCauses';

/**
 * If the error says that the fee has risen, passes the new cost to the confirmation screen, and asks the user to confirm
 * again. Returns whether that was the reason.
 */
export function handleHigherFee(
  error: unknown,
  networkId: NetworkId,
  onHigherCost: (cost: bigint) => void,
): boolean {
  const higherFee = findCause(error, HigherFeeError);
  if (!higherFee) return false;
  onHigherCost(higherFee.cost);
  const fee = formatCoinsWithSymbol(higherFee.cost, networkId);
  showDialog(
    'Higher Network Fee',
    `The network asks for a fee of ${fee} by now. Nothing was sent. To pay it, confirm again.`,
  );
  return true;
}
