import type { Arc200Transfer } from '@/services/network/api/lodanTypes';
import { decodeNote } from './notes';
import type { TransactionRecord } from '@/services/network/types';
import { parseBaseUnits } from '@/utils/numbers/parseBaseUnits';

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
  'rekey-to'?: string;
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
  /** What the called contract sent. */
  'inner-txns'?: IndexerRow[];
}

/** What an indexer row is about. `to` is missing where the row names no receiver. */
type Subject = Pick<TransactionRecord, 'type' | 'assetId' | 'applicationId' | 'isRemainder'> & {
  from?: string;
  to?: string;
  amount: bigint;
};

/** What a row of the indexer means to an account; nothing for the kinds that move and call nothing. */
export function fromIndexer(row: IndexerRow, address: string): TransactionRecord[] {
  return describe(row, address).map((subject) => ({
    ...commonFields(row),
    ...subject,
    to: subject.to ?? '',
  }));
}

/** What contracts sent the account of one asset (0 for the coin) with this row, a swap for example: in one sum. */
export function fromInnerTransactions(
  row: IndexerRow,
  address: string,
  assetId: number,
): TransactionRecord[] {
  const received = innerOf(row)
    .flatMap((inner) =>
      describe(inner, address).map((subject) => ({ from: inner.sender, ...subject })),
    )
    .filter(({ to, type, ...moved }) => {
      const isAsked = assetId ? moved.assetId === assetId : type === 'payment';
      return isAsked && to === address && moved.from !== address;
    });
  const [first] = received;
  if (!first) return [];
  const amount = received.reduce((sum, one) => sum + one.amount, 0n);
  return [{ ...commonFields(row), ...first, to: address, amount }];
}

const innerOf = (row: IndexerRow): IndexerRow[] =>
  (row['inner-txns'] ?? []).flatMap((inner) => [inner, ...innerOf(inner)]);

/** As `fromIndexer`, but a row without a receiver shows its sender, and every kind is shown. */
export function fromIndexerOfAnyKind(row: IndexerRow, address: string): TransactionRecord[] {
  const [first = { type: 'payment', amount: 0n } as Subject, ...others] = describe(row, address);
  return [first, ...others].map((subject) => ({
    ...commonFields(row),
    ...subject,
    to: subject.to ?? row.sender,
  }));
}

export function fromArc200Transfer(transfer: Arc200Transfer): TransactionRecord {
  return {
    id: transfer.transactionId,
    from: transfer.sender,
    to: transfer.receiver,
    amount: parseBaseUnits(transfer.amount || 0),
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

function commonFields(row: IndexerRow) {
  return {
    id: row.id ?? '',
    from: row.sender,
    fee: parseBaseUnits(row.fee ?? 0),
    timestamp: row['round-time'] ? row['round-time'] * 1000 : Date.now(),
    ...(row['rekey-to'] && { rekeyTo: row['rekey-to'] }),
    note: decodeNote(row.note),
    confirmedRound: Number(row['confirmed-round'] ?? 0),
  };
}

function describe(row: IndexerRow, address: string): Subject[] {
  const own = (all: Movement[]) =>
    all.length === 1 || row.sender === address ? all : all.filter(({ to }) => to === address);
  switch (row['tx-type']) {
    case 'pay': {
      const payment = row['payment-transaction'];
      const moved = own(movements(payment, payment?.['close-remainder-to']));
      return moved.map((movement) => ({ type: 'payment', ...movement }));
    }
    case 'axfer': {
      const transfer = row['asset-transfer-transaction'];
      return own(movements(transfer, transfer?.['close-to'])).map((movement) => ({
        type: 'asset-transfer',
        ...movement,
        // Who may take an asset back signs for it, but it is the holder's that moves
        ...(transfer?.sender && { from: transfer.sender }),
        assetId: idOf(transfer?.['asset-id']),
      }));
    }
    case 'acfg': {
      const assetId = idOf(row['asset-config-transaction']?.['asset-id']);
      return [{ type: 'asset-config', amount: 0n, assetId }];
    }
    case 'appl': {
      const applicationId = idOf(row['application-transaction']?.['application-id']);
      const to = applicationId ? `App ${applicationId}` : 'App Call';
      return [{ type: 'application-call', to, amount: 0n, applicationId }];
    }
    default:
      return [];
  }
}

type Movement = Pick<Subject, 'to' | 'amount' | 'isRemainder'>;

/** Whoever closes an account or a holding sends all that is left of it, beside the stated amount. */
function movements(transfer: Transfer = {}, closeTo?: string): Movement[] {
  const stated = { to: transfer.receiver, amount: parseBaseUnits(transfer.amount ?? 0) };
  if (!closeTo) return [stated];
  const rest = parseBaseUnits(transfer['close-amount'] ?? 0);
  return stated.amount === 0n || closeTo === stated.to
    ? [{ to: closeTo, amount: stated.amount + rest }]
    : [{ to: closeTo, amount: rest, isRemainder: true }, stated];
}

const idOf = (id: Integer | undefined) => (id ? Number(id) : undefined);
