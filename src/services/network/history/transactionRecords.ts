import type { Arc200Transfer } from '@/services/network/api/lodanTypes';
import { decodeNote } from './notes';
import type { TransactionRecord } from '@/services/network/types';
import { addressToPublicKey } from '@/utils/codecs/address';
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
  /** The id of the group, in Base64. */
  group?: string;
  'payment-transaction'?: Transfer & { 'close-remainder-to'?: string };
  'asset-transfer-transaction'?: Transfer & {
    'asset-id'?: Integer;
    'close-to'?: string;
    sender?: string;
  };
  'asset-config-transaction'?: { 'asset-id'?: Integer };
  'application-transaction'?: {
    'application-id'?: Integer;
    'on-completion'?: string;
    /** In Base64. */
    'application-args'?: string[];
  };
  /** Transactions that the called contract sent. */
  'inner-txns'?: IndexerRow[];
}

/** The fields of a record that depend on the transaction type. */
type Details = Pick<
  TransactionRecord,
  'type' | 'assetId' | 'applicationId' | 'closes' | 'isPart'
> & {
  from?: string;
  /** Missing when the row has no receiver. */
  to?: string;
  amount: bigint;
};

/**
 * The account's history records for a row: what it has moved itself, and what the contracts that were called have sent to
 * the account or taken from it. None for types such as key registrations, unless they rekey the account.
 */
export const fromIndexer = (row: IndexerRow, address: string): TransactionRecord[] =>
  [...toDetails(row, address), ...sumInnerTransfers(row, address)].map((details) =>
    toRecord(row, address, details),
  );

/** Like `fromIndexer`, but every type has a record if the account has sent it. */
export function fromIndexerOfAnyKind(row: IndexerRow, address: string): TransactionRecord[] {
  const records = fromIndexer(row, address);
  if (records.length > 0 || row.sender !== address) return records;
  return [toRecord(row, address, withoutTransfer)];
}

const withoutTransfer: Details = { type: 'payment', amount: 0n };

/** The total of each asset that contracts have sent, less what they have taken. They often send it in several parts. */
function sumInnerTransfers(row: IndexerRow, address: string): Details[] {
  const transfers = getInnerTransactions(row)
    .flatMap((inner) =>
      toDetails(inner, address).map((details) => ({ from: inner.sender, ...details })),
    )
    .filter(({ from, to }) => from !== to && [from, to].includes(address));
  const assetOf = ({ type, assetId }: Details) => `${type} ${assetId}`;
  return [...new Set(transfers.map(assetOf))].flatMap((asset) => {
    const parts = transfers.filter((transfer) => assetOf(transfer) === asset);
    const total = parts.reduce(
      (sum, { to, amount }) => (to === address ? sum + amount : sum - amount),
      0n,
    );
    const main = parts.find(({ to }) => (to === address) === total > 0n);
    if (!main || total === 0n) return [];
    return [{ ...main, amount: total < 0n ? -total : total, isPart: true }];
  });
}

const getInnerTransactions = (row: IndexerRow): IndexerRow[] =>
  (row['inner-txns'] ?? []).flatMap((inner) => [inner, ...getInnerTransactions(inner)]);

/**
 * Without transfers that move nothing: of an account to itself, and of 0 tokens. Anyone can "send" 0 tokens of somebody
 * else to any address, so that it gets into their history and is copied from there.
 */
export function fromArc200Transfers(transfers: readonly Arc200Transfer[]): TransactionRecord[] {
  const copies = new Map<string, number>();
  return transfers
    .map(fromArc200Transfer)
    .filter(({ from, to, amount }) => from !== to && amount > 0n)
    .map((record) => {
      const key = [record.id, record.contractId, record.from, record.to, record.amount].join();
      const copy = copies.get(key) ?? 0;
      copies.set(key, copy + 1);
      return copy > 0 ? { ...record, copy } : record;
    });
}

function fromArc200Transfer(transfer: Arc200Transfer): TransactionRecord {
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
    isPart: true,
    note: decodeNote(transfer.note),
    confirmedRound: transfer.round,
  };
}

function toRecord(row: IndexerRow, address: string, details: Details): TransactionRecord {
  const isOwn = row.sender === address;
  return {
    id: row.id ?? '',
    from: row.sender,
    fee: parseBaseUnits(row.fee ?? 0),
    timestamp: row['round-time'] ? row['round-time'] * 1000 : Date.now(),
    ...(isOwn && !details.isPart && row['rekey-to'] && { rekeyTo: row['rekey-to'] }),
    ...(row.group && { group: row.group }),
    ...(isOwn && isBalanceGuard(row) && { isBalanceGuard: true }),
    note: decodeNote(row.note),
    confirmedRound: Number(row['confirmed-round'] ?? 0),
    ...details,
    to: details.to ?? row.sender,
  };
}

function toDetails(row: IndexerRow, address: string): Details[] {
  switch (row['tx-type']) {
    case 'pay': {
      const payment = row['payment-transaction'];
      const transfers = splitTransfer(row, address, payment, payment?.['close-remainder-to']);
      return transfers.map((details) => ({ type: 'payment', ...details }));
    }
    case 'axfer': {
      const transfer = row['asset-transfer-transaction'];
      // In a clawback the row's sender is the clawback address, and the asset comes from this account. Without an amount, it
      // can name any account, even one that doesn't hold the asset.
      const holder = transfer?.sender;
      if (holder && (holder === transfer.receiver || !transfer.amount)) return [];
      return splitTransfer(row, address, transfer, transfer?.['close-to']).map((details) => ({
        type: 'asset-transfer',
        ...details,
        ...(holder && { from: holder }),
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
      return row['rekey-to'] && row.sender === address ? [withoutTransfer] : [];
  }
}

type TransferDetails = Pick<Details, 'to' | 'amount' | 'closes' | 'isPart'>;

/**
 * What a transaction has moved from or to the account. If it closes the sender's balance, the stated amount goes to the
 * receiver, and the remaining balance to the close-to address.
 */
function splitTransfer(
  { sender }: IndexerRow,
  address: string,
  transfer: Transfer = {},
  closeTo?: string,
): TransferDetails[] {
  const stated = { to: transfer.receiver, amount: parseBaseUnits(transfer.amount ?? 0) };
  if (!closeTo) return [stated];
  const rest = { to: closeTo, amount: parseBaseUnits(transfer['close-amount'] ?? 0) };
  if (sender !== address) {
    const received = [stated, rest].filter(({ to }) => to === address);
    const amount = received.reduce((sum, part) => sum + part.amount, 0n);
    return received.length > 0 ? [{ to: address, amount }] : [];
  }
  // The chain refuses to close a balance to its owner unless nothing is left
  if (closeTo === sender) return [{ ...stated, closes: true }];
  if (stated.amount === 0n || stated.to === sender) return [{ ...rest, closes: true }];
  if (stated.to === closeTo)
    return [{ to: closeTo, amount: stated.amount + rest.amount, closes: true }];
  return [{ ...rest, closes: true, isPart: true }, stated];
}

/** The selector of `arc200_transfer(address,uint256)bool`. */
const TOKEN_TRANSFER = '2nAluQ==';

/**
 * Whether the sender only sends itself what it owns, in a group that fails if it owns less. The wallet ends its swaps
 * with such transactions. Nobody else can sign them, and they move nothing.
 */
function isBalanceGuard(row: IndexerRow): boolean {
  const { sender, group, note } = row;
  if (!group || note || row['rekey-to'] || row['inner-txns']?.length) return false;
  const payment = row['payment-transaction'];
  if (payment)
    return payment.receiver === sender && !!payment.amount && !payment['close-remainder-to'];
  const asset = row['asset-transfer-transaction'];
  if (asset)
    return asset.receiver === sender && !!asset.amount && !asset['close-to'] && !asset.sender;
  const call = row['application-transaction'];
  const [selector, receiver] = call?.['application-args'] ?? [];
  return (
    selector === TOKEN_TRANSFER &&
    receiver === btoa(String.fromCharCode(...(addressToPublicKey(sender) ?? []))) &&
    call?.['on-completion'] === 'noop'
  );
}

const idOf = (id: Integer | undefined) => (id ? Number(id) : undefined);
