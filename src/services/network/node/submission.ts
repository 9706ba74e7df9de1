import type { Connection } from './connection';
import { errorMessage } from '@/utils/errors/errorMessage';
import { readPending, waitForConfirmation } from './confirmation';
import { statusOf } from '@/services/network/api/failures';
import { doubtSigners, expectRekeyings } from './rekeyInfo';
import { loadSdk } from './sdk';
import { SubmissionError } from './SubmissionError';

type Signed = Uint8Array | Uint8Array[];

const ROUNDS_AFTER_SENDING = 10;

/** Also succeeds when the transaction was accepted but isn't confirmed in time. */
export function submitAndConfirm(connection: Connection, signed: Signed): Promise<string> {
  return logAndRethrow('Failed to submit transaction:', 'Transaction failed', async () => {
    const id = await send(connection, signed);
    try {
      await waitForConfirmation(connection, id, ROUNDS_AFTER_SENDING);
    } catch (error) {
      if (error instanceof SubmissionError) throw error;
      console.warn('Transaction submitted but confirmation wait failed:', error);
    }
    return id;
  });
}

export function submitWithoutWaiting(connection: Connection, signed: Signed): Promise<string> {
  return logAndRethrow('Failed to send transaction:', 'Failed to send transaction', () =>
    send(connection, signed),
  );
}

async function send(connection: Connection, signed: Signed): Promise<string> {
  const { decodeSignedTransaction } = await loadSdk();
  const transactions = [signed].flat().map((bytes) => decodeSignedTransaction(bytes).txn);
  const id = transactions[0]?.txID();
  if (!id) throw new Error('No transaction to send');
  expectRekeyings(transactions);
  try {
    await connection.algod.sendRawTransaction(signed).do();
  } catch (error) {
    doubtSigners(transactions);
    if (!(await wasAccepted(connection, id, error))) {
      const code = isRefusal(error) ? 'refused' : 'unanswered';
      throw new SubmissionError(errorMessage(error), code, id, { cause: error });
    }
  }
  return id;
}

/**
 * Whether the node accepted the transaction although the request failed. "Already in ledger" can also be the response
 * to a first submission, as browsers and phones repeat a request by themselves when its connection breaks.
 */
async function wasAccepted(connection: Connection, id: string, error: unknown): Promise<boolean> {
  if (/already in ledger/i.test(errorMessage(error))) return true;
  return !isRefusal(error) && isKnown(connection, id);
}

async function isKnown(connection: Connection, id: string): Promise<boolean> {
  try {
    const pending = await readPending(connection, id);
    return !!pending.confirmedRound || !pending.poolError;
  } catch {
    return false;
  }
}

/** Only the node itself responds with 400. Other statuses come from a gateway and say nothing about the transaction. */
const isRefusal = (error: unknown) => statusOf(error) === 400;

async function logAndRethrow(log: string, failure: string, work: () => Promise<string>) {
  try {
    return await work();
  } catch (error) {
    console.error(log, error);
    const message = `${failure}: ${errorMessage(error)}`;
    throw error instanceof SubmissionError
      ? new SubmissionError(message, error.code, error.transactionId, { cause: error })
      : new Error(message, { cause: error });
  }
}
