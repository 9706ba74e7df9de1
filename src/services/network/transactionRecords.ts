import type { indexerModels } from 'algosdk';

import type { Arc200Transfer } from './lodanTypes';
import { decodeNote } from './notes';
import type { TransactionRecord } from './types';

type IndexerRow = indexerModels.Transaction;

/** What an indexer row is about. `to` is missing where the row names no receiver. */
type Subject = Pick<TransactionRecord, 'type' | 'assetId' | 'applicationId'> & {
  from?: string;
  to?: string;
  amount: bigint;
};

/** A row of the indexer as a record; nothing for the kinds that move nothing and call nothing. */
export function fromIndexer(row: IndexerRow): (TransactionRecord & { to: string }) | undefined {
  const subject = describe(row);
  return subject && { ...common(row), ...subject, to: subject.to ?? '' };
}

/** As `fromIndexer`, but a row without a receiver shows its sender, and every kind is shown. */
export function fromIndexerOfAnyKind(row: IndexerRow): TransactionRecord {
  const subject = describe(row) ?? { type: 'payment', amount: 0n };
  return { ...common(row), ...subject, to: subject.to ?? row.sender };
}

export function fromArc200Transfer(transfer: Arc200Transfer): TransactionRecord {
  return {
    id: transfer.transactionId,
    from: transfer.sender,
    to: transfer.receiver,
    amount: BigInt(transfer.amount || 0),
    fee: 0n,
    timestamp: transfer.timestamp * 1000,
    type: 'arc200-transfer',
    assetId: transfer.contractId,
    contractId: transfer.contractId,
    isArc200: true,
    note: decodeNote(transfer.note),
    confirmedRound: transfer.round,
  };
}

function common(row: IndexerRow) {
  return {
    id: row.id ?? '',
    from: row.sender,
    fee: BigInt(row.fee ?? 0),
    timestamp: row.roundTime ? row.roundTime * 1000 : Date.now(),
    note: decodeNote(row.note),
    confirmedRound: Number(row.confirmedRound ?? 0),
  };
}

function describe(row: IndexerRow): Subject | undefined {
  switch (row.txType) {
    case 'pay': {
      const { closeRemainderTo, ...payment } = row.paymentTransaction ?? {};
      return { type: 'payment', ...movement({ ...payment, closeTo: closeRemainderTo }) };
    }
    case 'axfer': {
      const transfer = row.assetTransferTransaction;
      return {
        type: 'asset-transfer',
        ...movement(transfer),
        // Who may take an asset back signs for it, but it is the holder's that moves
        ...(transfer?.sender && { from: transfer.sender }),
        assetId: idOf(transfer?.assetId),
      };
    }
    case 'acfg':
      return {
        type: 'asset-config',
        amount: 0n,
        assetId: idOf(row.assetConfigTransaction?.assetId),
      };
    case 'appl': {
      const applicationId = idOf(row.applicationTransaction?.applicationId);
      return {
        type: 'application-call',
        to: applicationId ? `App ${applicationId}` : 'App Call',
        amount: 0n,
        applicationId,
      };
    }
    default:
      return undefined;
  }
}

interface Transfer {
  receiver?: string;
  amount?: number | bigint;
  closeTo?: string;
  closeAmount?: number | bigint;
}

/** Whoever closes an account or a holding sends all that is left of it, beside the stated amount. */
function movement({ receiver, amount = 0, closeTo, closeAmount = 0 }: Transfer = {}) {
  const stated = BigInt(amount);
  if (!closeTo || (stated > 0n && closeTo !== receiver)) return { to: receiver, amount: stated };
  return { to: closeTo, amount: stated + BigInt(closeAmount) };
}

const idOf = (id: number | bigint | undefined) => (id ? Number(id) : undefined);
