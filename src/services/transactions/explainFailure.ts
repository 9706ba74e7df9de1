import { isOverloaded, statusOf } from '@/services/network/api/failures';
import { explainNodeMessage } from '@/services/transactions/refusals';
import { RequestFailure } from '@/utils/errors/RequestFailure';

/** Removes the context that `withErrorContext` has put in front of the message. */
export function withoutContext(failure: Error): Error {
  const { cause, message } = failure;
  return cause instanceof Error && message.endsWith(cause.message)
    ? withoutContext(cause)
    : failure;
}

/** An error message for users. */
export function explainFailure(failure: Error): string {
  const reason = withoutContext(failure);
  const requestFailure = reason instanceof RequestFailure ? reason.reason : undefined;
  if (requestFailure === 'truncated' || isOverloaded(reason))
    return 'The network is not answering properly at the moment. Try again in a while.';
  if (requestFailure) return 'The network cannot be reached. Check your connection and try again.';
  return statusOf(reason) === undefined
    ? reason.message
    : explainNodeMessage(nodeMessageOf(reason));
}

/** The server's own message, without the prefix that the SDK's client adds. */
export const nodeMessageOf = ({ message }: Error): string =>
  message.replace(/^Network request error\..*?: (TransactionPool\.Remember: )?/, '');
