import { isOverloaded } from '@/services/network/api/failures';

/** For people: without what every layer put in front, and plain when it is the network's fault. */
export function explainFailure(failure: Error): string {
  let reason = failure;
  while (reason.cause instanceof Error && reason.message.endsWith(reason.cause.message))
    reason = reason.cause;

  const isUnreachable =
    reason.name === 'AbortError' ||
    /^WebSocket (error|connection timeout)/.test(reason.message) ||
    (reason instanceof TypeError && /fetch|network|load failed/i.test(reason.message));
  if (isUnreachable) return 'The network cannot be reached. Check your connection and try again.';
  if (isOverloaded(reason))
    return 'The network is not answering properly at the moment. Try again in a while.';
  return reason.message;
}
