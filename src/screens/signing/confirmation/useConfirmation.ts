import {
  type NavigationProp,
  type RouteProp,
  useNavigation,
  useRoute,
} from '@react-navigation/native';
import { useState } from 'react';

import { showHigherFee } from '@/components/signing/outcome/showHigherFee';
import type { RouteParamList } from '@/navigation/routes';
import type { NetworkId } from '@/services/network/networks';
import { HigherFeeError } from '@/services/transactions/create/fees';
import { getTransactionCacheKey } from '@/services/transactions/create/transfers';
import { journal } from '@/services/transactions/send/journal';
import { TransactionService } from '@/services/transactions/TransactionService';
import type { SigningRequest, TransactionRequest } from '@/services/transactions/types';
import { withTimeLimit } from '@/utils/async/withTimeLimit';
import { findCause } from '@/utils/errors/errorCauses';
import { toSigningRequest } from './transferRequest';

/** A slow network must not keep the user here: the fee is checked again before anything is signed. */
const PATIENCE = 3_000;

/** Never fails: whatever else is wrong is told once it is authorised. */
async function findHigherFee(transfer: TransactionRequest): Promise<HigherFeeError | undefined> {
  try {
    // An equal one that may have been sent is finished at its own price: nobody can say that nothing was sent
    const earlier = await journal.findUnsettled({ key: getTransactionCacheKey(transfer) });
    if (!earlier) await TransactionService.buildTransaction(transfer);
    return undefined;
  } catch (failure) {
    return findCause(failure, HigherFeeError);
  }
}

/** The request to authorise. Nobody is asked to authorise a higher fee than the one on screen. */
export function useConfirmation(networkId: NetworkId) {
  const { params } = useRoute<RouteProp<RouteParamList, 'TransactionConfirmation'>>();
  const navigation = useNavigation<NavigationProp<RouteParamList, 'TransactionConfirmation'>>();
  const [request, setRequest] = useState<SigningRequest | null>(null);
  const [isChecking, setIsChecking] = useState(false);

  function raiseFee(higher: HigherFeeError): void {
    navigation.setParams({ estimatedFee: Number(higher.cost) });
    showHigherFee(higher, networkId);
  }

  async function confirm(): Promise<void> {
    const next = toSigningRequest(params, networkId);
    setIsChecking(true);
    const higher = await withTimeLimit(findHigherFee(next.transferParams!), PATIENCE);
    setIsChecking(false);
    if (!navigation.isFocused()) return;
    if (higher) raiseFee(higher);
    else setRequest(next);
  }

  return { request, isChecking, confirm, raiseFee, end: () => setRequest(null) };
}
