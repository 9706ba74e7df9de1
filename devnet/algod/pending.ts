import { modelsv2, SignedTransaction } from 'algosdk';
import type { Member } from '../chain/runGroup.ts';
import type { ConfirmedTransaction, InnerTransaction } from '../chain/types.ts';

/** What the node tells of a transaction it knows, as the SDK's own record, which also encodes it. */
export function pendingResponse(
  { txn, effects, ...rest }: InnerTransaction & Partial<ConfirmedTransaction>,
  confirmedRound = rest.round,
): modelsv2.PendingTransactionResponse {
  return new modelsv2.PendingTransactionResponse({
    poolError: '',
    txn: rest.signed ?? new SignedTransaction({ txn }),
    confirmedRound,
    applicationIndex: effects.createdAppId,
    assetIndex: effects.createdAssetId,
    closingAmount: effects.closeAmount,
    assetClosingAmount: effects.assetCloseAmount,
    logs: effects.logs.length ? effects.logs : undefined,
    innerTxns: effects.inner.length
      ? effects.inner.map((inner) => pendingResponse(inner, confirmedRound))
      : undefined,
  });
}

/** Of what no round holds. `poolError` says why none ever will, if so. */
export const waitingResponse = ({ txn, signed }: Member, poolError: string) =>
  new modelsv2.PendingTransactionResponse({
    poolError,
    txn: signed ?? new SignedTransaction({ txn }),
  });
