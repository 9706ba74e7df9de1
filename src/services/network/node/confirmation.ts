import type { modelsv2 } from 'algosdk';

import { errorMessage } from '@/utils/errors/errorMessage';
import { withTimeLimit } from '@/utils/async/withTimeLimit';
import type { Connection } from './connection';
import { rememberRekeying } from './rekeyInfo';
import { SubmissionError } from './SubmissionError';

/** Milliseconds, twice as long as usual. The wait must also end when the network makes no rounds. */
const MAX_ROUND_TIME = 6_000;

type Pending = modelsv2.PendingTransactionResponse;

/** What the node knows of a transaction of the latest rounds. */
export async function readPending(connection: Connection, transactionId: string): Promise<Pending> {
  const pending = await connection.algod.pendingTransactionInformation(transactionId).do();
  rememberRekeying(connection, pending);
  return pending;
}

/** The record of the confirmed transaction. Throws a `SubmissionError` when the node removed it from its pool. */
export async function waitForConfirmation(
  connection: Connection,
  transactionId: string,
  rounds: number,
): Promise<Pending> {
  const { algod } = connection;
  const lookUp = () => readPending(connection, transactionId);
  let failure: unknown = new Error(`Transaction not confirmed after ${rounds} rounds`);
  const deadline = performance.now() + Math.max(1, rounds) * MAX_ROUND_TIME;
  try {
    const { lastRound } = await algod.status().do();
    const end = lastRound + BigInt(Math.max(1, rounds));
    for (let round = lastRound; round < end && performance.now() < deadline; round++) {
      // The error is ignored: behind a load balancer some nodes may not know the transaction yet
      const confirmed = getIfConfirmed(transactionId, await lookUp().catch(() => undefined));
      if (confirmed) return confirmed;
      await withTimeLimit(algod.statusAfterBlock(round).do(), deadline - performance.now());
    }
  } catch (error) {
    if (error instanceof SubmissionError) throw error;
    failure = error;
  }
  const last = await lookUp().catch((error) => {
    const text = 'Failed to inspect pending transaction after waitForConfirmation error:';
    console.error(text, error);
  });
  const confirmed = getIfConfirmed(transactionId, last ?? undefined);
  if (confirmed) return confirmed;
  const message = `Failed to confirm transaction ${transactionId}: ${errorMessage(failure)}`;
  throw new Error(message, { cause: failure });
}

function getIfConfirmed(transactionId: string, pending: Pending | undefined): Pending | undefined {
  if (pending?.confirmedRound) return pending;
  if (!pending?.poolError) return undefined;
  const message = `Transaction rejected: ${pending.poolError}`;
  throw new SubmissionError(message, 'refused', transactionId);
}
