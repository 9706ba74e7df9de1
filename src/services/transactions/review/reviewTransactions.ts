import {
  base64ToBytes,
  decodeSignedTransaction,
  decodeUnsignedTransaction,
  type Transaction,
} from 'algosdk';

import { getNetworkDisplayName, type NetworkId } from '@/services/network/networks';
import { decodeNote } from '@/services/network/history/notes';
import { networkOfTransaction } from '@/services/transactions/requestNetwork';
import { describeKind } from './transactionKinds';
import type { Risk, TransactionSummaryItem } from './types';

const MIN_FEE = 1000n;
/** How many times the least fee a batch may cost before somebody should notice. */
const USUAL_FEES = 10n;

export interface Review {
  items: TransactionSummaryItem[];
  /** Those that are still to be signed, in their order. */
  unsigned: Transaction[];
}

/** Tells all that a batch would do. An entry that can't be read stands among the others as such. */
export function reviewTransactions(
  entries: readonly string[],
  accountAddress?: string,
  { doNotSign = [] }: { doNotSign?: readonly number[] } = {},
): Review {
  const read = entries.map(decode);
  const isOwn = (txn: Transaction, place: number) =>
    txn.sender.toString() === accountAddress && !doNotSign.includes(place);
  const own = read.flatMap(({ txn }, place) => (txn && isOwn(txn, place) ? [txn] : []));
  const fees = own.reduce((sum, { fee }) => sum + fee, 0n);
  const isCostly = fees > BigInt(entries.length) * MIN_FEE * USUAL_FEES;
  const isMixed = new Set(own.map(networkOfTransaction)).size > 1;
  return {
    items: read.map(({ txn, isSigned }, place) => {
      if (!txn) return unreadable;
      const item = describe(txn, isSigned);
      if (!isOwn(txn, place)) return { ...item, isOwn: false };
      if (isCostly && txn.fee > MIN_FEE * USUAL_FEES) item.risks.push(costly);
      if (isMixed && item.networkId) item.risks.push(amongOthers(item.networkId));
      return { ...item, isOwn: true };
    }),
    unsigned: read.flatMap(({ txn, isSigned }) => (txn && !isSigned ? [txn] : [])),
  };
}

function decode(base64: string): { txn?: Transaction; isSigned: boolean } {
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

const costly: Risk = {
  title: 'Unusually high fee',
  explanation: 'It is paid to the network whatever happens, and nobody gives it back.',
};

/** The same account has money on both: what is meant for one must not pass unseen on the other. */
const amongOthers = (networkId: NetworkId): Risk => ({
  title: 'Reaches into several networks',
  explanation: `This transaction is for ${getNetworkDisplayName(networkId)}. Others of this request are for another network.`,
});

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
