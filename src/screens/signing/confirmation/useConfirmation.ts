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

/** The fee is checked again before signing, so the user doesn't have to wait longer for a slow network. */
const FEE_CHECK_TIMEOUT_MS = 3_000;

/** Never rejects. Other errors occur again after the authorisation, and are reported then. */
async function findHigherFee(transfer: TransactionRequest): Promise<HigherFeeError | undefined> {
  try {
    // While the outcome of an equal payment is unknown, that one is submitted again, with its own fee
    const earlier = await journal.findUnsettled({ key: getTransactionCacheKey(transfer) });
    if (!earlier) await TransactionService.buildTransaction(transfer);
    return undefined;
  } catch (failure) {
    return findCause(failure, HigherFeeError);
  }
}

/** Creates the signing request. If the fee has risen, it is shown first, and the user has to confirm again. */
export function useConfirmation(networkId: NetworkId) {
  const { params } = useRoute<RouteProp<RouteParamList, 'TransactionConfirmation'>>();
  const navigation = useNavigation<NavigationProp<RouteParamList, 'TransactionConfirmation'>>();
  const [request, setRequest] = useState<SigningRequest | null>(null);
  const [isChecking, setIsChecking] = useState(false);

  function applyHigherFee(error: HigherFeeError): void {
    navigation.setParams({ estimatedFee: Number(error.cost) });
    showHigherFee(error, networkId);
  }

  async function confirm(): Promise<void> {
    const next = toSigningRequest(params, networkId);
    setIsChecking(true);
    const higherFee = await withTimeLimit(
      findHigherFee(next.transferParams!),
      FEE_CHECK_TIMEOUT_MS,
    );
    setIsChecking(false);
    if (!navigation.isFocused()) return;
    if (higherFee) applyHigherFee(higherFee);
    else setRequest(next);
  }

  return { request, isChecking, confirm, applyHigherFee, closeModal: () => setRequest(null) };
}
