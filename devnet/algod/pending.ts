import { modelsv2, SignedTransaction } from 'algosdk';
import type { Member } from '../chain/runGroup.ts';
import type { ConfirmedTransaction, InnerTransaction } from '../chain/types.ts';

/** Uses the SDK's own class, which can encode itself. */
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

/** For a transaction in the pool. `poolError` is not empty if it can't be confirmed any more. */
export const unconfirmedResponse = ({ txn, signed }: Member, poolError: string) =>
  new modelsv2.PendingTransactionResponse({
    poolError,
    txn: signed ?? new SignedTransaction({ txn }),
  });
