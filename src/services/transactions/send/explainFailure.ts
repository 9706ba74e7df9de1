import { isOverloaded, statusOf } from '@/services/network/api/failures';
import { meaningOf } from '@/services/transactions/refusals';
import { RequestFailure } from '@/utils/errors/RequestFailure';

/** The failure without what every layer put in front of it. */
export function reasonOf(failure: Error): Error {
  const { cause, message } = failure;
  return cause instanceof Error && message.endsWith(cause.message) ? reasonOf(cause) : failure;
}

/** For people: plain when it is the network's fault. */
export function explainFailure(failure: Error): string {
  const reason = reasonOf(failure);
  const request = reason instanceof RequestFailure ? reason.reason : undefined;
  if (request === 'truncated' || isOverloaded(reason))
    return 'The network is not answering properly at the moment. Try again in a while.';
  if (request) return 'The network cannot be reached. Check your connection and try again.';
  return statusOf(reason) === undefined ? reason.message : meaningOf(wordsOf(reason));
}

/** What a server itself said, without what the client put in front of it. */
export const wordsOf = ({ message }: Error): string =>
  message.replace(/^Network request error\..*?: (TransactionPool\.Remember: )?/, '');
