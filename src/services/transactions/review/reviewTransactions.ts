import {
  base64ToBytes,
  decodeSignedTransaction,
  decodeUnsignedTransaction,
  type Transaction,
} from 'algosdk';

import { decodeNote } from '@/services/network/history/notes';
import { networkOfTransaction } from '@/services/transactions/requestNetwork';
import { batchRisks, type Circumstances, isGrouped } from './batchRisks';
import { type Cost, costsOf } from './cost';
import { messagingRisk } from './messagingNotes';
import { describeKind } from './transactionKinds';
import type { Risk, TransactionSummaryItem } from './types';

export interface Review {
  items: TransactionSummaryItem[];
  /** Of all that the account sends, for each network. A group goes through whole or not at all, whoever signs what. */
  costs: Cost[];
  /** Those that are still to be signed, in their order. */
  unsigned: Transaction[];
}

interface ReviewOptions extends Circumstances {
  /** Places that stay unsigned although the account is their sender. */
  doNotSign?: readonly number[];
}

/** Tells all that a batch would do. An entry that can't be read stands among the others as such. */
export function reviewTransactions(
  entries: readonly string[],
  accountAddress?: string,
  { doNotSign = [], ...circumstances }: ReviewOptions = {},
): Review {
  const read = entries.map(decodeEntry).map(({ txn, isSigned }, place) => {
    if (!txn) return undefined;
    const isSender = txn.sender.toString() === accountAddress;
    const isOwn = isSender && !doNotSign.includes(place);
    return { txn, isSigned, isSender, item: { ...describe(txn, isSigned), isOwn } };
  });
  const readable = read.filter((entry) => entry !== undefined);
  const own = readable.filter(({ item }) => item.isOwn);
  for (const { txn, isSender, item } of readable)
    item.isSignedApart = isSender && !item.isOwn && own.some((one) => isGrouped(one.txn, txn));
  const risksOf = batchRisks(readable, circumstances);
  for (const keeper of findKeepers(read)) keeper!.item.isKept = true;
  for (const entry of own) entry.item.risks.push(...risksOf(entry));
  return {
    items: read.map((entry) => entry?.item ?? unreadable),
    costs: costsOf(
      readable.flatMap(({ txn, item }) => (item.isOwn || item.isSignedApart ? txn : [])),
    ),
    unsigned: readable.flatMap(({ txn, isSigned }) => (isSigned ? [] : [txn])),
  };
}

interface ReadEntry {
  txn: Transaction;
  isSender: boolean;
  item: TransactionSummaryItem;
}

/** The transfers to oneself that end a group: unless the account has that much by then, nothing of it goes through. */
function findKeepers(entries: readonly (ReadEntry | undefined)[]): (ReadEntry | undefined)[] {
  const [first] = entries;
  const isOne = (entry?: ReadEntry) => entry === first || isGrouped(entry!.txn, first!.txn);
  if (entries.includes(undefined) || !entries.every(isOne)) return [];
  return entries.slice(entries.findLastIndex((entry) => !isKeeper(entry!)) + 1);
}

function isKeeper({ isSender, item }: ReadEntry): boolean {
  const { amount, from, to, takenFrom, risks } = item;
  return isSender && !!amount?.amount && to === from && !takenFrom && risks.length === 0;
}

export function decodeEntry(base64: string): { txn?: Transaction; isSigned: boolean } {
  try {
    const bytes = base64ToBytes(base64);
    try {
      return { txn: decodeUnsignedTransaction(bytes), isSigned: false };
    } catch {
      return { txn: decodeSignedTransaction(bytes).txn, isSigned: true };
    }
  } catch {
    return { isSigned: true };
  }
}

function describe(
  transaction: Transaction,
  isSigned: boolean,
): Omit<TransactionSummaryItem, 'isOwn'> {
  const { type, sender, fee, note, rekeyTo } = transaction;
  const networkId = networkOfTransaction(transaction);
  const { details = [], risks = [], ...particulars } = describeKind(transaction);
  const noteRisk = messagingRisk(note);
  return {
    type: isSigned ? `${type} (pre-signed)` : type,
    ...particulars,
    from: sender.toString(),
    fee,
    note: decodeNote(note),
    networkId,
    details,
    risks: [
      ...(rekeyTo ? [rekeying(sender.toString(), rekeyTo.toString())] : []),
      ...risks,
      ...(noteRisk ? [noteRisk] : []),
      ...(networkId ? [] : [onUnknownNetwork]),
    ],
  };
}

const rekeying = (sender: string, address: string): Risk =>
  address === sender
    ? {
        title: 'Changes who controls the account',
        explanation:
          'From then on only its own key signs for it. Without that key or its recovery phrase you lose the account:',
        address,
      }
    : {
        title: 'Hands the whole account over',
        explanation:
          'From then on you no longer control the account and everything in it. Only the key of this address does:',
        address,
      };

const onUnknownNetwork: Risk = {
  title: 'Unknown network',
  explanation: 'This wallet does not know the network, and cannot tell what is lost there.',
};

const unreadable: TransactionSummaryItem = {
  type: 'logic_sig',
  title: 'Cannot be read, and is not signed',
  from: 'Pre-signed',
  to: 'Protocol Transaction',
  fee: 0n,
  details: [],
  risks: [],
  isOwn: false,
};
