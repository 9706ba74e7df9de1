import type { Connection } from './connection';
import { errorMessage } from '@/utils/errors/errorMessage';
import { confirm } from './confirmation';
import { isOverloaded, statusOf } from '@/services/network/api/failures';
import { loadSdk } from './sdk';
import { SubmissionError } from './SubmissionError';

type Signed = Uint8Array | Uint8Array[];

const ROUNDS_AFTER_SENDING = 10;

/**
 * What became of each transaction. An id is given out as sent only once: two payments that are alike to the last
 * byte are one transaction, and the second must not pass for sent because the first one was.
 */
const outcomes = new Map<string, 'unanswered' | 'sent'>();

/** Sends, and waits for the confirmation; one that only takes long doesn't make the submission a failure. */
export function submit(connection: Connection, signed: Signed): Promise<string> {
  return reporting('Failed to submit transaction:', 'Transaction failed', async () => {
    const id = await send(connection, signed);
    try {
      await confirm(connection, id, ROUNDS_AFTER_SENDING);
    } catch (error) {
      if (error instanceof SubmissionError) {
        outcomes.delete(id);
        throw error;
      }
      console.warn('Transaction submitted but confirmation wait failed:', error);
    }
    return id;
  });
}

export function submitWithoutWaiting(connection: Connection, signed: Signed): Promise<string> {
  return reporting('Failed to send transaction:', 'Failed to send transaction', () =>
    send(connection, signed),
  );
}

async function send(connection: Connection, signed: Signed): Promise<string> {
  const { decodeSignedTransaction } = await loadSdk();
  const transactions = [signed].flat().map((bytes) => decodeSignedTransaction(bytes).txn);
  const id = transactions[0]?.txID();
  if (!id) throw new Error('No transaction to send');
  try {
    await connection.algod.sendRawTransaction(signed).do();
    outcomes.set(id, 'sent');
  } catch (error) {
    if (!(await arrivedAnyway(connection, id, error))) {
      const code = isRefusal(error) ? 'refused' : 'unanswered';
      throw new SubmissionError(errorMessage(error), code, id, { cause: error });
    }
  }
  // The next signature must not go by who signed until now
  for (const { sender, rekeyTo } of transactions)
    if (rekeyTo) connection.rekeyInfo.delete(sender.toString());
  return id;
}

/**
 * After a lost answer, this one or an earlier attempt's, the node can say whether it took the transaction. Even a
 * first answer may tell of an earlier attempt: browsers and phones repeat a request whose connection broke.
 */
async function arrivedAnyway(connection: Connection, id: string, error: unknown): Promise<boolean> {
  if (outcomes.get(id) === 'sent') return false;
  if (!isRefusal(error)) outcomes.set(id, 'unanswered');
  const arrived =
    /already in ledger/i.test(errorMessage(error)) ||
    (outcomes.get(id) === 'unanswered' && (await isKnown(connection, id)));
  if (!arrived || outcomes.get(id) === 'sent') return false;
  outcomes.set(id, 'sent');
  return true;
}

async function isKnown({ algod }: Connection, id: string): Promise<boolean> {
  try {
    const pending = await algod.pendingTransactionInformation(id).do();
    return !!pending.confirmedRound || !pending.poolError;
  } catch {
    return false;
  }
}

/** Anything but a clear no leaves open what became of the transaction. */
const isRefusal = (error: unknown) => (statusOf(error) ?? 0) >= 400 && !isOverloaded(error);

async function reporting(log: string, failure: string, work: () => Promise<string>) {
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
