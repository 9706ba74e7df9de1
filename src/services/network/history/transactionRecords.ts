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

/** A transaction in the indexer's format, with the fields that the wallet uses. */
export interface IndexerRow {
  id?: string;
  sender: string;
  fee?: Integer;
  /** In Base64. */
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
  /** Transactions that the called contract sent. */
  'inner-txns'?: IndexerRow[];
}

/** The fields of a record that depend on the transaction type. `to` is missing when the row has no receiver. */
type Details = Pick<TransactionRecord, 'type' | 'assetId' | 'applicationId' | 'isRemainder'> & {
  from?: string;
  to?: string;
  amount: bigint;
};

/** The account's history records for a row. None for types such as key registrations. */
export function fromIndexer(row: IndexerRow, address: string): TransactionRecord[] {
  return toDetails(row, address).map((details) => ({
    ...commonFields(row),
    ...details,
    to: details.to ?? '',
  }));
}

/** One record with the total that contracts sent to the account, for example in a swap. Asset id 0 is the coin. */
export function fromInnerTransactions(
  row: IndexerRow,
  address: string,
  assetId: number,
): TransactionRecord[] {
  const received = getInnerTransactions(row)
    .flatMap((inner) =>
      toDetails(inner, address).map((details) => ({ from: inner.sender, ...details })),
    )
    .filter(({ to, type, ...transfer }) => {
      const isSameAsset = assetId ? transfer.assetId === assetId : type === 'payment';
      return isSameAsset && to === address && transfer.from !== address;
    });
  const [first] = received;
  if (!first) return [];
  const amount = received.reduce((sum, transfer) => sum + transfer.amount, 0n);
  return [{ ...commonFields(row), ...first, to: address, amount }];
}

const getInnerTransactions = (row: IndexerRow): IndexerRow[] =>
  (row['inner-txns'] ?? []).flatMap((inner) => [inner, ...getInnerTransactions(inner)]);

/** Like `fromIndexer`, but every type has a record, and the sender takes the place of a missing receiver. */
export function fromIndexerOfAnyKind(row: IndexerRow, address: string): TransactionRecord[] {
  const [first = { type: 'payment', amount: 0n } as Details, ...others] = toDetails(row, address);
  return [first, ...others].map((details) => ({
    ...commonFields(row),
    ...details,
    to: details.to ?? row.sender,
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

function toDetails(row: IndexerRow, address: string): Details[] {
  /** Of two transfers a receiver sees only its own. */
  const filterOwn = (all: TransferDetails[]) =>
    all.length === 1 || row.sender === address ? all : all.filter(({ to }) => to === address);
  switch (row['tx-type']) {
    case 'pay': {
      const payment = row['payment-transaction'];
      const transfers = filterOwn(splitTransfer(payment, payment?.['close-remainder-to']));
      return transfers.map((details) => ({ type: 'payment', ...details }));
    }
    case 'axfer': {
      const transfer = row['asset-transfer-transaction'];
      return filterOwn(splitTransfer(transfer, transfer?.['close-to'])).map((details) => ({
        type: 'asset-transfer',
        ...details,
        // In a clawback the row's sender is the clawback address, and the asset comes from this account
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

type TransferDetails = Pick<Details, 'to' | 'amount' | 'isRemainder'>;

/** A closing transaction sends the stated amount to the receiver and the remaining balance to the close-to address. */
function splitTransfer(transfer: Transfer = {}, closeTo?: string): TransferDetails[] {
  const stated = { to: transfer.receiver, amount: parseBaseUnits(transfer.amount ?? 0) };
  if (!closeTo) return [stated];
  const remainder = parseBaseUnits(transfer['close-amount'] ?? 0);
  return stated.amount === 0n || closeTo === stated.to
    ? [{ to: closeTo, amount: stated.amount + remainder }]
    : [{ to: closeTo, amount: remainder, isRemainder: true }, stated];
}

const idOf = (id: Integer | undefined) => (id ? Number(id) : undefined);
