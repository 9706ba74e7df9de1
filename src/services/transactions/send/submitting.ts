import type { Transaction } from 'algosdk';

import { causesOf } from '@/utils/errors/errorCauses';
import { wait } from '@/utils/async/wait';
import type { NetworkService } from '@/services/network/NetworkService';
import { SubmissionError } from '@/services/network/node/SubmissionError';
import { isCurrent } from '@/services/transactions/cancellation';
import { fateOf } from './fate';
import type { SigningCallbacks } from '@/services/transactions/types';

const FIRST_PAUSE = 500;

interface Submission {
  signed: Uint8Array[];
  /** The first of the group: its id stands for all. */
  transaction: Transaction;
  network: NetworkService;
  attempts: number;
  /** These very bytes may have been taken before. */
  mayHaveArrived: boolean;
  callbacks?: SigningCallbacks;
}

/**
 * Submits one transaction or group, waits for its confirmation and gives its id. Fails with a
 * `SubmissionError`: "refused" is final, after "unanswered" nobody knows.
 */
export async function submitWithRetries(submission: Submission): Promise<string> {
  const { signed, transaction, network, attempts, callbacks } = submission;
  let { mayHaveArrived } = submission;
  for (let attempt = 1; ; attempt++) {
    try {
      return await network.submitTransaction(signed);
    } catch (error) {
      if (!(error instanceof SubmissionError)) throw error;
      const unanswered = error.code === 'unanswered';
      mayHaveArrived ||= unanswered;
      if (attempt < attempts && isCurrent(callbacks)) {
        await wait(FIRST_PAUSE * 2 ** (attempt - 1));
        if (isCurrent(callbacks)) continue;
      }
      const id = transaction.txID();
      // Only then: an equal payment made elsewhere must not pass as this one
      if (mayHaveArrived) {
        const fate = await fateOf(transaction, network).catch(() => undefined);
        if (fate === 'sent') return id;
        if (unanswered || !fate) throw outcomeUnknown(id, error);
      }
      const message = `Network submission failed after ${attempt} attempts: ${nodeWords(error)}`;
      throw new SubmissionError(message, 'refused', id, { cause: error });
    }
  }
}

/** Also when an earlier attempt had no answer and this one didn't get as far. */
export const outcomeUnknown = (transactionId: string, cause: unknown) =>
  new SubmissionError(
    'The network did not answer, so it is not known whether this transaction was sent. Try again: it cannot be sent twice.',
    'unanswered',
    transactionId,
    { cause },
  );

/** What the node itself said, without what everybody on the way put in front of it. */
function nodeWords(error: Error): string {
  const { message } = causesOf(error).at(-1)!;
  return message.replace(/^Network request error\..*?: (TransactionPool\.Remember: )?/, '');
}
