import type { modelsv2 } from 'algosdk';

import type { Connection } from './connection';
import { messageOf } from './request';
import { loadSdk } from './sdk';
import { SubmissionError } from './SubmissionError';

export async function confirm(
  connection: Connection,
  transactionId: string,
  rounds: number,
): Promise<modelsv2.PendingTransactionResponse> {
  const { waitForConfirmation } = await loadSdk();
  try {
    return await waitForConfirmation(connection.algod, transactionId, Math.max(1, rounds));
  } catch (error) {
    const pending = await inspect(connection, transactionId);
    if (pending?.confirmedRound) return pending;
    if (pending?.poolError) {
      const message = `Transaction rejected: ${pending.poolError}`;
      throw new SubmissionError(message, 'refused', transactionId, { cause: error });
    }
    const message = `Failed to confirm transaction ${transactionId}: ${messageOf(error)}`;
    throw new Error(message, { cause: error });
  }
}

async function inspect({ algod }: Connection, transactionId: string) {
  try {
    return await algod.pendingTransactionInformation(transactionId).do();
  } catch (error) {
    console.error('Failed to inspect pending transaction after waitForConfirmation error:', error);
    return undefined;
  }
}
