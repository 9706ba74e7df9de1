import { isOverloaded } from '@/services/network/api/failures';
import { RequestFailure } from '@/utils/errors/RequestFailure';

/** For people: without what every layer put in front, and plain when it is the network's fault. */
export function explainFailure(failure: Error): string {
  let reason = failure;
  while (reason.cause instanceof Error && reason.message.endsWith(reason.cause.message))
    reason = reason.cause;

  const request = reason instanceof RequestFailure ? reason.reason : undefined;
  if (request === 'cutShort' || isOverloaded(reason))
    return 'The network is not answering properly at the moment. Try again in a while.';
  if (request) return 'The network cannot be reached. Check your connection and try again.';
  return reason.message;
}
