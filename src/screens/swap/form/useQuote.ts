import { useEffect, useEffectEvent, useState } from 'react';

import { useRegularRetry } from '@/components/hooks/useRegularRetry';
import type { NetworkId } from '@/services/network/networks';
import { getCheckedQuote } from '@/services/swap/checkedQuote';
import { explainQuoteFailure } from '@/services/swap/explainQuoteFailure';
import type { SwapQuote, SwapQuoteRequest } from '@/services/swap/types';
import { toError } from '@/utils/errors/errorCauses';
import { isRequestFailure } from '@/utils/errors/RequestFailure';

const DEBOUNCE_MS = 300;

type QuoteResult = { quote?: SwapQuote; error?: string; isLost?: boolean };

/**
 * Loads the quote for a request. When the request or the network changes, the last quote disappears at once, and late
 * responses to earlier requests are ignored. While the same quote is refreshed, it stays visible.
 */
export function useQuote(networkId: NetworkId, request: SwapQuoteRequest | undefined) {
  const requestKey = request && JSON.stringify([networkId, request]);
  const [attempt, setAttempt] = useState({ isQuiet: false });
  const [last, setLast] = useState<QuoteResult & { requestKey: string; attempt: object }>();
  const current = last?.requestKey === requestKey ? last : undefined;
  if (last && !current) setLast(undefined);

  const load = useEffectEvent(async (): Promise<QuoteResult> => {
    try {
      return { quote: await getCheckedQuote(networkId, request!) };
    } catch (error) {
      console.error('Error fetching quote:', error);
      const isLost = isRequestFailure(error);
      return { error: explainQuoteFailure(toError(error)), isLost };
    }
  });

  useEffect(() => {
    if (!requestKey) return;
    let isCurrent = true;
    const timer = setTimeout(async () => {
      const result = await load();
      if (isCurrent) setLast({ ...result, requestKey, attempt });
    }, DEBOUNCE_MS);
    return () => {
      isCurrent = false;
      clearTimeout(timer);
    };
  }, [requestKey, attempt]);

  const isLoading = !!requestKey && current?.attempt !== attempt;
  useRegularRetry(current?.isLost && !isLoading ? () => setAttempt({ isQuiet: true }) : undefined);

  return {
    quote: current?.quote,
    error: isLoading && !attempt.isQuiet ? undefined : current?.error,
    isLoading,
    refresh: () => setAttempt({ isQuiet: false }),
  };
}
