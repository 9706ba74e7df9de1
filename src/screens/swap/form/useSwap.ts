import { type NavigationProp, useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import Toast from 'react-native-toast-message';

import { parseTypedAmount } from '@/components/form/parseTypedAmount';
import { useGroupSubmission } from '@/components/signing/group/useGroupSubmission';
import type { RouteParamList, SwapRouteParams } from '@/navigation/routes';
import { showDialog } from '@/platform/dialogs/dialogs';
import { NO_TOKENS, priceWarning, tokenText } from '@/screens/swap/swapTexts';
import { withChainDecimals, heldAmount, findHolding } from '@/screens/swap/tokens/tokenList';
import { useSwapBalance } from '@/screens/swap/tokens/useSwapBalance';
import type { AccountRecord } from '@/services/model/types';
import { getNetworkConfig } from '@/services/network/networks';
import { prepareSwap } from '@/services/swap/preparedSwap';
import { explainSwapRefusal } from '@/services/swap/simulation';
import { EqualSwapError, SwapServiceError, type SwapToken } from '@/services/swap/types';
import { explainFailure } from '@/services/transactions/explainFailure';
import { hasFailed } from '@/services/transactions/send/tell/outcome';
import { noteEarlierArrived } from '@/services/transactions/send/signedGroups';
import { transactionHooks } from '@/services/transactions/transactionHooks';
import { toError } from '@/utils/errors/errorCauses';
import { toTypedText } from '@/utils/numbers/decimalAmount';
import { quoteText } from '@/utils/sanitizeText';
import { shortenId } from '@/utils/shortenId';
import { maxAmount } from './maxAmount';
import { useQuote } from './useQuote';
import { useSwapForm } from './useSwapForm';

/** Milliseconds until the indexers of tokens have processed the swap. */
const RELOAD_DELAY = 5000;

export type Swap = ReturnType<typeof useSwap>;

/** The state of the swap screen. `review` prepares the transactions and opens the signing screen. */
export function useSwap(params: SwapRouteParams, active: AccountRecord) {
  const navigation = useNavigation<NavigationProp<RouteParamList>>();
  const form = useSwapForm(params, active);
  const { account, networkId, text, setText, slippage } = form;
  const { balance, isStale, reload } = useSwapBalance(account.id, networkId);
  const [input, output] = [form.input, form.output].map(
    (token) => token && withChainDecimals(token, findHolding(balance, token.id)),
  );
  const amount = input && parseTypedAmount(text, input.decimals);
  const inputBalance = input && balance && heldAmount(balance, input.id);
  const max =
    input && balance && inputBalance !== undefined
      ? maxAmount(balance, { networkId, inputId: input.id, outputId: output?.id })
      : undefined;
  // An old balance could be too low by now
  const isTooMuch = !isStale && !!amount && amount > (inputBalance ?? amount);

  const submission = useGroupSubmission({
    purpose: 'swap',
    account,
    networkId,
    waitingTexts: {
      message: "Your swap has been submitted. We're waiting for the network to confirm it.",
      subMessage: 'You can safely leave this screen after confirmation.',
    },
    explain: (reason, payer) => explainSwapRefusal(reason, payer, quoteQuery.quote),
    onSettled(outcome) {
      if (outcome && hasFailed(outcome)) return quoteQuery.refresh();
      if (outcome) setText('');
      void reload();
    },
  });
  const [isPreparing, setIsPreparing] = useState(false);
  const request =
    input && output && amount && !submission.unclearOutcome
      ? {
          inputTokenId: input.id,
          outputTokenId: output.id,
          amount: String(amount),
          userAddress: account.address,
          slippageTolerance: slippage,
        }
      : undefined;
  const quoteQuery = useQuote(networkId, request);
  const { quote } = quoteQuery;
  const canReview =
    !!quote && !isTooMuch && !quoteQuery.isLoading && !isPreparing && submission.canSubmit;

  function showSuccess(transactionId: string, sold: SwapToken, received: SwapToken): void {
    Toast.show({
      type: 'success',
      text1: 'Swap submitted successfully',
      text2: `Transaction ${shortenId(transactionId)}`,
      position: 'top',
      visibilityTime: 4500,
    });
    setTimeout(() => transactionHooks.reloadBalances?.([account.address]), RELOAD_DELAY);
    const { begunFrom } = form;
    const isSwapped = [sold.id, received.id].some((id) => id === begunFrom?.assetId);
    const { assetId = sold.id, assetName = sold.name || sold.symbol || 'Asset' } =
      (isSwapped && begunFrom) || {};
    const asset = { assetName, assetId, accountId: account.id, networkId };
    navigation.reset({
      index: 1,
      routes: [{ name: 'HomeMain' }, { name: 'AssetDetail', params: asset }],
    });
  }

  return {
    ...form,
    ...quoteQuery,
    ...(form.hasFailed && { error: NO_TOKENS, refresh: form.reload }),
    input,
    output,
    amount,
    /** The balance of the token to pay with. Undefined while it is unknown. */
    inputBalance,
    /** The balance is from an earlier load, and may have changed. */
    isBalanceStale: isStale,
    /** The account has less than the amount. */
    isTooMuch,
    /** The account has to keep all of its coins. */
    hasNothingToSpare: max === 0n && !!inputBalance,
    submission,
    /** The form must not be changed while this is true. */
    isBusy: submission.isBusy || isPreparing,
    canReview,
    enterMaxAmount() {
      if (input && max !== undefined) setText(toTypedText(max, input.decimals));
    },
    switchDirection() {
      if (!input || !output) return;
      setText(quote ? toTypedText(BigInt(quote.outputAmount), output.decimals) : '');
      form.choose({ input: output, output: input });
    },
    async review() {
      if (!canReview || !request || !input || !output) return;
      const summary = `${tokenText(request.amount, input)} for ${output.symbol}`;
      setIsPreparing(true);
      const refreshQuoteOnRejection = <T>(work: Promise<T>) =>
        work.catch((error) => {
          // After a network failure, a refresh would only show the same error on the page as in the dialog
          if (error instanceof SwapServiceError) quoteQuery.refresh();
          throw error;
        });
      const content = [request.amount, input.id, output.id].join();
      const bought =
        output.id === 0 ? getNetworkConfig(networkId).currency : quoteText(output.symbol);
      const askToRepeat = () =>
        submission.confirmRepetition(
          { summary, content },
          `swapped ${tokenText(request.amount, input)} for ${bought}`,
        );
      try {
        const identity = await askToRepeat();
        if (!identity) return setIsPreparing(false);
        const prepared = await refreshQuoteOnRejection(
          prepareSwap(networkId, request, quote, { input, output }, identity),
        );
        submission.review({
          ...identity,
          transactions: prepared.transactions,
          guardedBalance: prepared.guardedBalance,
          title: 'Confirm Swap',
          warning: priceWarning(quote),
          check: () => refreshQuoteOnRejection(prepared.check()),
          onSent: (transactionId) => showSuccess(transactionId, input, output),
        });
      } catch (error) {
        console.error('Error preparing swap:', error);
        const owner = { purpose: 'swap', address: account.address, networkId, content } as const;
        if (error instanceof EqualSwapError && (await noteEarlierArrived(owner)))
          await askToRepeat(); // now the page says that the earlier one has to be finished first
        else showDialog('Swap Failed', explainFailure(toError(error)));
      }
      setIsPreparing(false);
    },
  };
}
