import {
  type NavigationProp,
  type RouteProp,
  useNavigation,
  useRoute,
} from '@react-navigation/native';
import { useState } from 'react';

import { lookUpEarlierRequest, repeat } from '@/components/signing/outcome/askToRepeat';
import { handleHigherFee } from '@/components/signing/outcome/handleHigherFee';
import { useOneAtATime } from '@/components/hooks/useOneAtATime';
import type { RouteParamList } from '@/navigation/routes';
import type { NetworkId } from '@/services/network/networks';
import type { EarlierOutcome } from '@/services/transactions/send/outcome';
import { explainFailure } from '@/services/transactions/send/explainFailure';
import { TransactionService } from '@/services/transactions/TransactionService';
import type { SigningRequest } from '@/services/transactions/types';
import { showDialog } from '@/platform/dialogs/dialogs';
import { toError } from '@/utils/errors/errorCauses';
import { withTimeLimit } from '@/utils/async/withTimeLimit';
import { toSigningRequest } from './transferRequest';

/** The fee is checked again before signing, so the user doesn't have to wait longer for a slow network. */
const FEE_CHECK_TIMEOUT_MS = 3_000;

/**
 * Creates the signing request. Before that the user is asked whether to repeat an equal payment and, if the fee has
 * risen, has to confirm again. `done` describes the payment, for example "sent 12.50 ZUN to bob.zun".
 */
export function useConfirmation(networkId: NetworkId, done: string) {
  const { params } = useRoute<RouteProp<RouteParamList, 'TransactionConfirmation'>>();
  const navigation = useNavigation<NavigationProp<RouteParamList, 'TransactionConfirmation'>>();
  const [request, setRequest] = useState<SigningRequest | null>(null);
  const { isBusy, run } = useOneAtATime();

  const reviewHigherFee = (error: unknown): boolean =>
    handleHigherFee(error, networkId, (cost) =>
      navigation.setParams({ estimatedFee: Number(cost) }),
    );

  async function confirm(): Promise<void> {
    const next = toSigningRequest(params, networkId);
    const earlier = await lookUpEarlierRequest(next);
    if (earlier?.status === 'sentEarlier') await askAgain(next, earlier);
    // While the outcome of an equal payment is unknown, that one is submitted again, with its own fee
    else if (earlier?.status === 'unknown') authorise(next);
    else await checkFee(next);
  }

  async function askAgain(request: SigningRequest, earlier: EarlierOutcome): Promise<void> {
    const next = await repeat(request, earlier, done);
    if (!next) return;
    // The form doesn't check the balance and the limits as long as nobody knows what has become of an equal payment
    const { transferParams, account } = next;
    const problems = await TransactionService.validateTransaction(transferParams!, account).catch(
      (error) => [explainFailure(toError(error))],
    );
    if (problems.length > 0) showDialog('Transaction Error', problems.join('\n'));
    else await checkFee(next);
  }

  async function checkFee(next: SigningRequest): Promise<void> {
    const building = TransactionService.buildTransaction(next.transferParams!);
    const error = await withTimeLimit(
      building.then(() => undefined, toError),
      FEE_CHECK_TIMEOUT_MS,
    );
    // Other errors occur again after the authorisation, and are reported then
    if (!navigation.isFocused() || !reviewHigherFee(error)) authorise(next);
  }

  function authorise(next: SigningRequest): void {
    if (navigation.isFocused()) setRequest(next);
  }

  return {
    request,
    isChecking: isBusy,
    confirm: () => run(confirm),
    /** Another phone has made an equal payment. */
    askAgain: (earlier: EarlierOutcome) => run(() => askAgain(request!, earlier)),
    reviewHigherFee,
    closeModal: () => setRequest(null),
  };
}
