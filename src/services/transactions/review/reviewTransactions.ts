import {
  base64ToBytes,
  decodeSignedTransaction,
  decodeUnsignedTransaction,
  type Transaction,
} from 'algosdk';

import { decodeNote } from '@/services/network/history/notes';
import { networkOfTransaction } from '@/services/transactions/requestNetwork';
import { batchRisks, type BatchContext, isGrouped } from './batchRisks';
import { type Cost, costsOf } from './cost';
import { messagingRisk } from './messagingNotes';
import { describeKind } from './transactionKinds';
import type { Risk, TransactionSummaryItem } from './types';

export interface Review {
  items: TransactionSummaryItem[];
  /**
   * The costs of all transactions that the account sends, one entry for each network. Includes those that it signs
   * separately, as a group only succeeds as a whole.
   */
  costs: Cost[];
  /** The transactions without a signature, in their order. */
  unsigned: Transaction[];
}

interface ReviewOptions extends BatchContext {
  /** The indexes of entries that must not be signed, although the account is their sender. */
  doNotSign?: readonly number[];
}

/**
 * Describes everything that a batch of transactions would do. Entries that can't be decoded are shown as unreadable.
 */
export function reviewTransactions(
  entries: readonly string[],
  accountAddress?: string,
  { doNotSign = [], ...circumstances }: ReviewOptions = {},
): Review {
  const read = entries.map(decodeEntry).map(({ txn, isSigned }, index) => {
    if (!txn) return undefined;
    const isSender = txn.sender.toString() === accountAddress;
    const isOwn = isSender && !doNotSign.includes(index);
    return { txn, isSigned, isSender, item: { ...describe(txn, isSigned), isOwn } };
  });
  const readable = read.filter((entry) => entry !== undefined);
  const own = readable.filter(({ item }) => item.isOwn);
  for (const { txn, isSender, item } of readable)
    item.isSignedSeparately = isSender && !item.isOwn && own.some((one) => isGrouped(one.txn, txn));
  const risksOf = batchRisks(readable, circumstances);
  if (readable.length === entries.length)
    for (const { item } of findBalanceGuards(readable)) item.isBalanceGuard = true;
  for (const entry of own) entry.item.risks.push(...risksOf(entry));
  return {
    items: read.map((entry) => entry?.item ?? unreadable),
    costs: costsOf(
      readable.flatMap(({ txn, item }) => (item.isOwn || item.isSignedSeparately ? txn : [])),
    ),
    unsigned: readable.flatMap(({ txn, isSigned }) => (isSigned ? [] : [txn])),
  };
}

interface ReadEntry {
  txn: Transaction;
  isSender: boolean;
  item: TransactionSummaryItem;
}

/**
 * Finds the transfers from the account to itself at the end of a group. If the account has less than such an amount by
 * then, the whole group fails.
 */
function findBalanceGuards(entries: readonly ReadEntry[]): readonly ReadEntry[] {
  const [first, ...others] = entries;
  if (!others.every(({ txn }) => isGrouped(txn, first!.txn))) return [];
  return entries.slice(entries.findLastIndex((entry) => !isTransferToSelf(entry)) + 1);
}

function isTransferToSelf({ isSender, item }: ReadEntry): boolean {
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
