import type { modelsv2 } from 'algosdk';

import { errorMessage } from '@/utils/errors/errorMessage';
import { withTimeLimit } from '@/utils/async/withTimeLimit';
import type { Connection } from './connection';
import { SubmissionError } from './SubmissionError';

/** Rounds take about 3 seconds. A network that makes none must not keep anybody waiting. */
const MAX_ROUND_TIME = 6_000;

type Pending = modelsv2.PendingTransactionResponse;

/** The transaction's record once it is confirmed. A `SubmissionError` means that the node threw it out. */
export async function waitForConfirmation(
  connection: Connection,
  transactionId: string,
  rounds: number,
): Promise<Pending> {
  const { algod } = connection;
  const lookUp = () => algod.pendingTransactionInformation(transactionId).do();
  let failure: unknown = new Error(`Transaction not confirmed after ${rounds} rounds`);
  const deadline = performance.now() + Math.max(1, rounds) * MAX_ROUND_TIME;
  try {
    const { lastRound } = await algod.status().do();
    const end = lastRound + BigInt(Math.max(1, rounds));
    for (let round = lastRound; round < end && performance.now() < deadline; round++) {
      // Of several nodes behind one address, not all know it yet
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
