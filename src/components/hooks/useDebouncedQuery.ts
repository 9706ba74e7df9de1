import { useEffect, useEffectEvent, useState } from 'react';

/**
 * The answer to a question that changes while the user types. It is asked once the question has stood
 * for a while, and an answer counts only for the question it was given to: a late one is never seen.
 *
 * The question names everything that the answer depends on; `ask` never fails.
 */
export function useDebouncedQuery<Answer extends object>(
  question: string | undefined,
  ask: () => Promise<Answer>,
  wait = 0,
) {
  const [last, setLast] = useState<{ question: string; answer?: Answer }>();
  const [attempt, setAttempt] = useState(0);
  const askNow = useEffectEvent(ask);

  useEffect(() => {
    if (question === undefined) return;
    let isCurrent = true;
    const timer = setTimeout(async () => {
      setLast({ question });
      const answer = await askNow();
      if (isCurrent) setLast({ question, answer });
    }, wait);
    return () => {
      isCurrent = false;
      clearTimeout(timer);
    };
  }, [question, wait, attempt]);

  const current = question !== undefined && last?.question === question ? last : undefined;
  return {
    answer: current?.answer,
    isAsking: current !== undefined && current.answer === undefined,
    askAgain: () => setAttempt(attempt + 1),
  };
}
