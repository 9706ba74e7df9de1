import { useEffect, useEffectEvent, useState } from 'react';

import type { NetworkId } from '@/services/network/networks';
import { getCheckedQuote } from '@/services/swap/checkedQuote';
import type { SwapQuote, SwapQuoteRequest } from '@/services/swap/types';
import { explainFailure } from '@/services/transactions/send/explainFailure';
import { toError } from '@/utils/errors/errorCauses';

/** Until the typing rests. */
const PAUSE = 300;

type Answer = { quote?: SwapQuote; error?: string };

/**
 * The quote for this very request on this network: any change takes it away at once, and a late answer is
 * never seen. Only while it is refreshed does it stay in sight.
 */
export function useQuote(networkId: NetworkId, request: SwapQuoteRequest | undefined) {
  const question = request && JSON.stringify([networkId, request]);
  const [attempt, setAttempt] = useState(0);
  const [last, setLast] = useState<Answer & { question: string; attempt: number }>();
  const current = last?.question === question ? last : undefined;
  if (last && !current) setLast(undefined);

  const ask = useEffectEvent(async (): Promise<Answer> => {
    try {
      return { quote: await getCheckedQuote(networkId, request!) };
    } catch (error) {
      console.error('Error fetching quote:', error);
      return { error: explainFailure(toError(error)) || 'Failed to get quote. Please try again.' };
    }
  });

  useEffect(() => {
    if (!question) return;
    let isCurrent = true;
    const timer = setTimeout(async () => {
      const answer = await ask();
      if (isCurrent) setLast({ ...answer, question, attempt });
    }, PAUSE);
    return () => {
      isCurrent = false;
      clearTimeout(timer);
    };
  }, [question, attempt]);

  const isLoading = !!question && current?.attempt !== attempt;
  return {
    quote: current?.quote,
    error: isLoading ? undefined : current?.error,
    isLoading,
    refresh: () => setAttempt((count) => count + 1),
  };
}
