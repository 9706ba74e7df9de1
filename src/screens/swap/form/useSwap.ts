import { type NavigationProp, useNavigation } from '@react-navigation/native';
import Toast from 'react-native-toast-message';

import { typedAmount } from '@/components/form/AmountBlock';
import { useGroupSubmission } from '@/components/signing/group/useGroupSubmission';
import type { RouteParamList, SwapRouteParams } from '@/navigation/routes';
import { tokenText } from '@/screens/swap/swapTexts';
import { asHeld, holdingOf } from '@/screens/swap/tokens/tokenList';
import { useSwapBalance } from '@/screens/swap/tokens/useSwapBalance';
import type { AccountRecord } from '@/services/model/types';
import type { SwapToken } from '@/services/swap/types';
import { transactionHooks } from '@/services/transactions/send/transactionHooks';
import { toTypedText } from '@/utils/numbers/decimalAmount';
import { maxAmount } from './maxAmount';
import { useQuote } from './useQuote';
import { useSwapForm } from './useSwapForm';

/** By then the services that index tokens have seen the swap. */
const RELOAD_DELAY = 5000;

const reword = (reason: string) =>
  /logic eval error|rejected by/.test(reason)
    ? 'The exchange refused it. The price may have moved beyond your slippage tolerance, or your balance is too low.'
    : reason;

export type Swap = ReturnType<typeof useSwap>;

/** A swap from the first choice until it is on the chain. */
export function useSwap(params: SwapRouteParams, account: AccountRecord) {
  const navigation = useNavigation<NavigationProp<RouteParamList>>();
  const form = useSwapForm(params, account.address);
  const { networkId, text, setText, slippage } = form;
  const { balance, reload } = useSwapBalance(account.id, networkId);
  const [input, output] = [form.input, form.output].map(
    (token) => token && asHeld(token, holdingOf(balance, token.id)),
  );
  const amount = input && typedAmount(text, input.decimals);

  const submission = useGroupSubmission({
    purpose: 'swap',
    account,
    networkId,
    reword,
    onSettled({ status }) {
      if (status === 'refused') return quoting.refresh();
      setText('');
      reload();
    },
  });
  const isAsked = input && output && amount && !submission.unsettled;
  const quoting = useQuote(
    networkId,
    isAsked
      ? {
          inputTokenId: input.id,
          outputTokenId: output.id,
          amount: String(amount),
          userAddress: account.address,
          slippageTolerance: slippage,
        }
      : undefined,
  );
  const { quote } = quoting;
  const canReview = !!quote && !quoting.isLoading && submission.canOffer;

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
    input,
    output,
    amount,
    /** Of the token that is paid; absent while that is not known. */
    held: input && balance && (holdingOf(balance, input.id)?.amount ?? 0n),
    submission,
    canReview,
    takeMax() {
      if (!input || !balance) return;
      const most = maxAmount(balance, { networkId, inputId: input.id, outputId: output?.id });
      setText(toTypedText(most, input.decimals));
    },
    turnRound() {
      if (!input || !output) return;
      setText(quote ? toTypedText(BigInt(quote.outputAmount), output.decimals) : '');
      form.choose({ input: output, output: input });
    },
    review() {
      if (!canReview || !isAsked) return;
      submission.review({
        transactions: quote.unsignedTransactions,
        title: 'Confirm Swap',
        summary: `${tokenText(amount, input)} for ${output.symbol}`,
        onSent: (transactionId) => leave(transactionId, input),
      });
    },
  };
}
