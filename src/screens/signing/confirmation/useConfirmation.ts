import { type RouteProp, useNavigation, useRoute } from '@react-navigation/native';
import type { NativeStackNavigationProp } from '@react-navigation/native-stack';

import { handleHigherFee } from '@/components/signing/outcome/handleHigherFee';
import { showOutcome } from '@/components/signing/outcome/showOutcome';
import { useSending } from '@/components/signing/transaction/useSending';
import { useOneAtATime } from '@/components/hooks/useOneAtATime';
import type { RouteParamList } from '@/navigation/routes';
import type { NetworkId } from '@/services/network/networks';
import { explainFailure } from '@/services/transactions/explainFailure';
import { TransactionService } from '@/services/transactions/TransactionService';
import type { SigningRequest } from '@/services/transactions/types';
import { showDialog } from '@/platform/dialogs/dialogs';
import { toError } from '@/utils/errors/errorCauses';
import { withTimeLimit } from '@/utils/async/withTimeLimit';
import { toResultParams } from './transferOutcome';
import { toSigningRequest } from './transferRequest';

/** The fee is checked again before signing, so the user doesn't have to wait longer for a slow network. */
const FEE_CHECK_TIMEOUT_MS = 3_000;

/**
 * Has the payment authorised and sent, and opens its result. If the fee has risen, the user has to confirm again.
 * `payment` describes it, for example "12.50 ZUN to bob.zun".
 */
export function useConfirmation(networkId: NetworkId, payment: string, recipientName: string) {
  const { params } = useRoute<RouteProp<RouteParamList, 'TransactionConfirmation'>>();
  const navigation =
    useNavigation<NativeStackNavigationProp<RouteParamList, 'TransactionConfirmation'>>();
  const { isBusy, run } = useOneAtATime();

  const reviewHigherFee = (error: unknown): boolean =>
    handleHigherFee(error, networkId, (cost) =>
      navigation.setParams({ estimatedFee: Number(cost) }),
    );

  /** The form doesn't check the balance and the limits as long as nobody knows what has become of an equal payment. */
  async function isPossible({ transferParams, account }: SigningRequest): Promise<boolean> {
    const problems = await TransactionService.validateTransaction(transferParams!, account).catch(
      (error) => [explainFailure(toError(error))],
    );
    if (problems.length > 0) showDialog('Transaction Error', problems.join('\n'));
    return problems.length === 0;
  }

  async function prepare(request: SigningRequest): Promise<boolean> {
    if (request.repeats && !(await isPossible(request))) return false;
    const building = TransactionService.buildTransaction(request.transferParams!);
    const error = await withTimeLimit(
      building.then(() => undefined, toError),
      FEE_CHECK_TIMEOUT_MS,
    );
    // Other errors occur again after the authorisation, and are reported then
    return !navigation.isFocused() || !reviewHigherFee(error);
  }

  const { send, modal } = useSending({
    done: `sent ${payment}`,
    prepare,
    onEnd(result) {
      // An earlier payment may be finished from a dialog while another screen has opened
      if (result.outcome && !navigation.isFocused()) return showOutcome(result.outcome);
      if (reviewHigherFee(result.error)) return;
      const shown = toResultParams(params, networkId, recipientName, result);
      navigation.replace('TransactionResult', shown);
    },
  });

  return {
    modal,
    isChecking: isBusy,
    confirm: () => run(() => send({ ...toSigningRequest(params, networkId), summary: payment })),
  };
}
