import type { Arc200Transfer } from '@/services/network/api/lodanTypes';
import { decodeNote } from './notes';
import type { TransactionRecord } from '@/services/network/types';

type Integer = number | bigint;

interface Transfer {
  receiver?: string;
  amount?: Integer;
  'close-amount'?: Integer;
}

/** What the wallet reads of a transaction as the indexer writes it. */
export interface IndexerRow {
  id?: string;
  sender: string;
  fee?: Integer;
  /** In base64. */
  note?: string;
  'tx-type'?: string;
  'round-time'?: number;
  'confirmed-round'?: Integer;
  'payment-transaction'?: Transfer & { 'close-remainder-to'?: string };
  'asset-transfer-transaction'?: Transfer & {
    'asset-id'?: Integer;
    'close-to'?: string;
    sender?: string;
  };
  'asset-config-transaction'?: { 'asset-id'?: Integer };
  'application-transaction'?: { 'application-id'?: Integer };
}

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
    timestamp: row['round-time'] ? row['round-time'] * 1000 : Date.now(),
    note: decodeNote(row.note),
    confirmedRound: Number(row['confirmed-round'] ?? 0),
  };
}

function describe(row: IndexerRow): Subject | undefined {
  switch (row['tx-type']) {
    case 'pay': {
      const payment = row['payment-transaction'];
      return { type: 'payment', ...movement(payment, payment?.['close-remainder-to']) };
    }
    case 'axfer': {
      const transfer = row['asset-transfer-transaction'];
      return {
        type: 'asset-transfer',
        ...movement(transfer, transfer?.['close-to']),
        // Who may take an asset back signs for it, but it is the holder's that moves
        ...(transfer?.sender && { from: transfer.sender }),
        assetId: idOf(transfer?.['asset-id']),
      };
    }
    case 'acfg':
      return {
        type: 'asset-config',
        amount: 0n,
        assetId: idOf(row['asset-config-transaction']?.['asset-id']),
      };
    case 'appl': {
      const applicationId = idOf(row['application-transaction']?.['application-id']);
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

/** Whoever closes an account or a holding sends all that is left of it, beside the stated amount. */
function movement(transfer: Transfer = {}, closeTo?: string) {
  const { receiver, amount = 0, 'close-amount': closeAmount = 0 } = transfer;
  const stated = BigInt(amount);
  if (!closeTo || (stated > 0n && closeTo !== receiver)) return { to: receiver, amount: stated };
  return { to: closeTo, amount: stated + BigInt(closeAmount) };
}

const idOf = (id: Integer | undefined) => (id ? Number(id) : undefined);
