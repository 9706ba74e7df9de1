import {
  type NavigationProp,
  type RouteProp,
  useNavigation,
  useRoute,
} from '@react-navigation/native';
import { useState } from 'react';

import { handleHigherFee } from '@/components/signing/outcome/handleHigherFee';
import type { RouteParamList } from '@/navigation/routes';
import type { NetworkId } from '@/services/network/networks';
import { getTransactionCacheKey } from '@/services/transactions/create/transfers';
import { journal } from '@/services/transactions/send/journal';
import { TransactionService } from '@/services/transactions/TransactionService';
import type { SigningRequest, TransactionRequest } from '@/services/transactions/types';
import { withTimeLimit } from '@/utils/async/withTimeLimit';
import { toSigningRequest } from './transferRequest';

/** The fee is checked again before signing, so the user doesn't have to wait longer for a slow network. */
const FEE_CHECK_TIMEOUT_MS = 3_000;

/** Returns the error with which the transfer can't be built, if any. */
async function findBuildError(transfer: TransactionRequest): Promise<unknown> {
  try {
    // While the outcome of an equal payment is unknown, that one is submitted again, with its own fee
    const earlier = await journal.findUnsettled({ key: getTransactionCacheKey(transfer) });
    if (!earlier) await TransactionService.buildTransaction(transfer);
    return undefined;
  } catch (error) {
    return error;
  }
}

/** Creates the signing request. If the fee has risen, it is shown first, and the user has to confirm again. */
export function useConfirmation(networkId: NetworkId) {
  const { params } = useRoute<RouteProp<RouteParamList, 'TransactionConfirmation'>>();
  const navigation = useNavigation<NavigationProp<RouteParamList, 'TransactionConfirmation'>>();
  const [request, setRequest] = useState<SigningRequest | null>(null);
  const [isChecking, setIsChecking] = useState(false);

  const reviewHigherFee = (error: unknown): boolean =>
    handleHigherFee(error, networkId, (cost) =>
      navigation.setParams({ estimatedFee: Number(cost) }),
    );

  async function confirm(): Promise<void> {
    const next = toSigningRequest(params, networkId);
    setIsChecking(true);
    const error = await withTimeLimit(findBuildError(next.transferParams!), FEE_CHECK_TIMEOUT_MS);
    setIsChecking(false);
    if (!navigation.isFocused()) return;
    // Other errors occur again after the authorisation, and are reported then
    if (!reviewHigherFee(error)) setRequest(next);
  }

  return { request, isChecking, confirm, reviewHigherFee, closeModal: () => setRequest(null) };
}
