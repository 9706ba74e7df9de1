import { useEffect, useEffectEvent, useState } from 'react';

import type { NetworkId } from '@/services/network/networks';
import { getCheckedQuote } from '@/services/swap/checkedQuote';
import { SnowballApiError } from '@/services/swap/SnowballApiService';
import type { SwapQuote, SwapQuoteRequest } from '@/services/swap/types';
import { explainFailure } from '@/services/transactions/send/explainFailure';
import { findCause, toError } from '@/utils/errors/errorCauses';
import { sanitizeText } from '@/utils/sanitizeText';

/** Until the typing rests. */
const PAUSE = 300;

const LONGEST_QUOTATION = 120;

/** What the provider's server writes must not pass for the wallet's own words. */
function explain(failure: Error): string {
  const refusal = findCause(failure, SnowballApiError);
  if (refusal?.statusCode)
    return `The swap provider says: “${sanitizeText(refusal.message, LONGEST_QUOTATION)}”`;
  return explainFailure(failure) || 'Failed to get quote. Please try again.';
}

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
      return { error: explain(toError(error)) };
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
