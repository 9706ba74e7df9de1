import { showDialog } from '@/platform/dialogs/dialogs';
import { getNetworkConfig, type NetworkId } from '@/services/network/networks';
import type { HigherFeeError } from '@/services/transactions/create/fees';
import { formatCoins } from '@/utils/numbers/formatting';

/** The confirmation screen shows the new fee too. */
export function showHigherFee({ cost }: HigherFeeError, networkId: NetworkId): void {
  const fee = `${formatCoins(cost)} ${getNetworkConfig(networkId).nativeToken}`;
  showDialog(
    'Higher Network Fee',
    `The network asks for a fee of ${fee} by now. Nothing was sent. To pay it, confirm again.`,
  );
}
