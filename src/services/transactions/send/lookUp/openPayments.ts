import { formatCoinsWithSymbol } from '@/services/network/formatCoinsWithSymbol';
import { formatAddress } from '@/services/network/names/addressDisplay';
import type { NetworkId } from '@/services/network/networks';
import { isFinalRefusal } from '@/services/transactions/refusals';
import { journal } from '@/services/transactions/send/journal/journal';
import {
  findConfirmedInstead,
  type JournalEntry,
} from '@/services/transactions/send/journal/journalEntry';
import { transactionsOf } from '@/services/transactions/send/journal/signedTransactions';
import {
  isOpen,
  type TransactionStatus,
} from '@/services/transactions/send/journal/transactionStatus';
import { formatExactCoins } from '@/utils/numbers/formatting';
import { lookUpEntry } from './lookUpEntry';

export interface OpenPayment {
  transactionId: string;
  /** For example "10 ZUN for UNIT" or "10 ZUN to ABC…"; absent for an application call. */
  summary?: string;
  sentAt: number;
  /** Absent if it can't be found out at the moment. */
  status?: TransactionStatus;
}

/**
 * Whether the user has to reckon with a transaction that isn't confirmed. What the ledger has refused, and no node has, does
 * not arrive any more, although the next one still takes its lease to be sure.
 */
export const mayArrive = (entry: JournalEntry): boolean =>
  isOpen(entry) &&
  !entry.isGivenUp &&
  !(entry.status === 'refused' && isFinalRefusal(entry.refusal));

/**
 * What an account has sent on a network that may still arrive, or has expired without the user knowing why. Looks it up first,
 * but submits nothing.
 */
export async function findOpenPayments(
  address: string,
  networkId: NetworkId,
): Promise<OpenPayment[]> {
  const unconfirmed = (await journal.findAll()).filter(
    (entry) =>
      entry.address === address && entry.networkId === networkId && entry.status !== 'confirmed',
  );
  const found = await Promise.all(unconfirmed.map(lookUpEntry));
  const all = await journal.findAll();
  return unconfirmed.flatMap(({ transactionId }, i): OpenPayment[] => {
    const entry = all.find((other) => other.transactionId === transactionId);
    if (!entry || findConfirmedInstead(all, entry)) return [];
    const { status, told, refusal, sentAt, summary = transferOf(entry) } = entry;
    const isUnexplained = status === 'expired' && !(told === 'failed' && refusal);
    if (!mayArrive(entry) && !isUnexplained) return [];
    return [{ transactionId, sentAt, summary, status: found[i] && status }];
  });
}

/** For an asset only the recipient is given: its decimals, which the amount needs, are not in the transaction. */
function transferOf(entry: JournalEntry): string | undefined {
  const { payment, assetTransfer } = transactionsOf(entry)[0] ?? {};
  const receiver = payment?.receiver ?? assetTransfer?.receiver;
  if (!receiver) return undefined;
  const to = formatAddress(receiver.toString());
  if (!payment?.amount) return `To ${to}`;
  return `${formatCoinsWithSymbol(payment.amount, entry.networkId, formatExactCoins)} to ${to}`;
}
