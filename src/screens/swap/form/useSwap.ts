import { type NavigationProp, useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import Toast from 'react-native-toast-message';

import { typedAmount } from '@/components/form/typedAmount';
import { useGroupSubmission } from '@/components/signing/group/useGroupSubmission';
import type { RouteParamList, SwapRouteParams } from '@/navigation/routes';
import { showDialog } from '@/platform/dialogs/dialogs';
import { NO_TOKENS, tokenText } from '@/screens/swap/swapTexts';
import { asHeld, heldOf, holdingOf } from '@/screens/swap/tokens/tokenList';
import { useSwapBalance } from '@/screens/swap/tokens/useSwapBalance';
import type { AccountRecord } from '@/services/model/types';
import { prepareSwap } from '@/services/swap/preparedSwap';
import { explainSwapRefusal } from '@/services/swap/simulation';
import { SwapServiceError, type SwapToken } from '@/services/swap/types';
import { explainFailure } from '@/services/transactions/send/explainFailure';
import { transactionHooks } from '@/services/transactions/send/transactionHooks';
import { toError } from '@/utils/errors/errorCauses';
import { toTypedText } from '@/utils/numbers/decimalAmount';
import { maxAmount } from './maxAmount';
import { useQuote } from './useQuote';
import { useSwapForm } from './useSwapForm';

/** By then the services that index tokens have seen the swap. */
const RELOAD_DELAY = 5000;

export type Swap = ReturnType<typeof useSwap>;

/** A swap from the first choice until it is on the chain. */
export function useSwap(params: SwapRouteParams, account: AccountRecord) {
  const navigation = useNavigation<NavigationProp<RouteParamList>>();
  const form = useSwapForm(params, account.address);
  const { networkId, text, setText, slippage } = form;
  const { balance, isOld, reload } = useSwapBalance(account.id, networkId);
  const [input, output] = [form.input, form.output].map(
    (token) => token && asHeld(token, holdingOf(balance, token.id)),
  );
  const amount = input && typedAmount(text, input.decimals);
  const held = input && balance && heldOf(balance, input.id);

  const submission = useGroupSubmission({
    purpose: 'swap',
    account,
    networkId,
    explain: explainSwapRefusal,
    onSettled({ status }) {
      if (status === 'refused') return quoting.refresh();
      setText('');
      void reload();
    },
  });
  const [isPreparing, setIsPreparing] = useState(false);
  const request =
    input && output && amount && !submission.pendingOutcome
      ? {
          inputTokenId: input.id,
          outputTokenId: output.id,
          amount: String(amount),
          userAddress: account.address,
          slippageTolerance: slippage,
        }
      : undefined;
  const quoting = useQuote(networkId, request);
  const { quote } = quoting;
  const canReview = !!quote && !quoting.isLoading && !isPreparing && submission.canSubmit;

  function leave(transactionId: string, sold: SwapToken): void {
    const shortId = `${transactionId.slice(0, 6)}...${transactionId.slice(-6)}`;
    Toast.show({
      type: 'success',
      text1: 'Swap submitted successfully',
      text2: `Transaction ${shortId}`,
      position: 'top',
      visibilityTime: 4500,
    });
    setTimeout(() => transactionHooks.reloadBalances?.([account.address]), RELOAD_DELAY);
    const assetName = sold.name || sold.symbol || 'Asset';
    const asset = { assetName, assetId: sold.id, accountId: account.id, networkId };
    navigation.reset({
      index: 1,
      routes: [{ name: 'HomeMain' }, { name: 'AssetDetail', params: asset }],
    });
  }

  return {
    ...form,
    ...quoting,
    ...(form.hasFailed && { error: NO_TOKENS, refresh: form.reload }),
    input,
    output,
    amount,
    /** Of the token that is paid; absent while that is not known. */
    held,
    /** It may have changed since. */
    isHeldOld: isOld,
    submission,
    /** Nothing may change meanwhile. */
    isBusy: submission.isBusy || isPreparing,
    canReview,
    takeMax() {
      if (!input || !balance || held === undefined) return;
      const most = maxAmount(balance, { networkId, inputId: input.id, outputId: output?.id });
      setText(toTypedText(most, input.decimals));
    },
    turnRound() {
      if (!input || !output) return;
      setText(quote ? toTypedText(BigInt(quote.outputAmount), output.decimals) : '');
      form.choose({ input: output, output: input });
    },
    async review() {
      if (!canReview || !request || !input || !output) return;
      setIsPreparing(true);
      const refreshing = <T>(work: Promise<T>) =>
        work.catch((error) => {
          // A network that fails would only have the page repeat what the dialog says
          if (error instanceof SwapServiceError) quoting.refresh();
          throw error;
        });
      try {
        const summary = `${tokenText(request.amount, input)} for ${output.symbol}`;
        const prepared = await refreshing(
          prepareSwap(networkId, request, quote, { input, output }, summary),
        );
        submission.review({
          transactions: prepared.transactions,
          title: 'Confirm Swap',
          // The transactions only tell what is paid
          subtitle: `For at least ${tokenText(quote.minimumOutputAmount, output)}`,
          summary,
          check: () => refreshing(prepared.check()),
          onSent: (transactionId) => leave(transactionId, input),
        });
      } catch (error) {
        console.error('Error preparing swap:', error);
        showDialog('Swap Failed', explainFailure(toError(error)));
      }
      setIsPreparing(false);
    },
  };
}
