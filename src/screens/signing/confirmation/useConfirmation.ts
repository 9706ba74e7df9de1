import {
  type NavigationProp,
  type RouteProp,
  useNavigation,
  useRoute,
} from '@react-navigation/native';
import { useState } from 'react';

import type { RouteParamList } from '@/navigation/routes';
import { showDialog } from '@/platform/dialogs/dialogs';
import { getNetworkConfig, type NetworkId } from '@/services/network/networks';
import { HigherFeeError } from '@/services/transactions/build/fees';
import { TransactionService } from '@/services/transactions/TransactionService';
import type { SigningRequest } from '@/services/transactions/types';
import { withTimeLimit } from '@/utils/async/withTimeLimit';
import { findCause } from '@/utils/errors/errorCauses';
import { formatCoins } from '@/utils/numbers/formatting';
import { toSigningRequest } from './transferRequest';

/** A slow network must not keep the user here: the fee is checked again before anything is signed. */
const PATIENCE = 3_000;

/** The request to authorise. Nobody is asked to authorise a higher fee than the one on screen. */
export function useConfirmation(networkId: NetworkId) {
  const { params } = useRoute<RouteProp<RouteParamList, 'TransactionConfirmation'>>();
  const navigation = useNavigation<NavigationProp<RouteParamList, 'TransactionConfirmation'>>();
  const [request, setRequest] = useState<SigningRequest | null>(null);
  const [isChecking, setIsChecking] = useState(false);

  function showHigherFee({ cost }: HigherFeeError): void {
    navigation.setParams({ estimatedFee: Number(cost) });
    const fee = `${formatCoins(cost)} ${getNetworkConfig(networkId).nativeToken}`;
    showDialog(
      'Higher Network Fee',
      `The network asks for a fee of ${fee} by now. Nothing was sent. To pay it, confirm again.`,
    );
  }

  async function confirm(): Promise<void> {
    const next = toSigningRequest(params, networkId);
    setIsChecking(true);
    const check = TransactionService.buildTransaction(next.transferParams!).then(
      () => undefined,
      (failure) => findCause(failure, HigherFeeError),
    );
    const higher = await withTimeLimit(check, PATIENCE);
    setIsChecking(false);
    if (!navigation.isFocused()) return;
    if (higher) showHigherFee(higher);
    else setRequest(next);
  }

  return { request, isChecking, confirm, showHigherFee, end: () => setRequest(null) };
}
