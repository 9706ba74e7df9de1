import { formatCoinsWithSymbol } from '@/services/network/formatCoinsWithSymbol';
import { formatAddress } from '@/services/network/names/addressDisplay';
import type { NetworkId } from '@/services/network/networks';
import { networkOfTransaction } from '@/services/transactions/requestNetwork';
import { formatExactCoins } from '@/utils/numbers/formatting';
import { journal } from './journal';
import type { JournalEntry } from './journalEntry';
import { refreshEntry } from './refreshEntry';
import { transactionsOf } from './signedTransactions';
import { isOpen, type TransactionStatus } from './transactionStatus';

export interface OpenPayment {
  transactionId: string;
  /** For example "10 ZUN for UNIT" or "10 ZUN to ABC…"; absent for an application call. */
  summary?: string;
  sentAt: number;
  /** Absent if it can't be found out at the moment. */
  status?: TransactionStatus;
}

/** What an account has sent on a network that isn't known to be confirmed. Looks it up first, but submits nothing. */
export async function findOpenPayments(
  address: string,
  networkId: NetworkId,
): Promise<OpenPayment[]> {
  const open = (await journal.findUnconfirmed(address)).filter(
    (entry) => networkOfTransaction(transactionsOf(entry)[0]) === networkId,
  );
  const payments = await Promise.all(
    open.map(async (entry): Promise<OpenPayment[]> => {
      const found = await refreshEntry(entry);
      // Whoever knows that it was refused needn't read it again, unless a node has it after all
      const isKnown = entry.told === 'failed' && !!entry.refusal && found?.status !== 'pending';
      if (found?.status === 'confirmed' || isKnown) return [];
      const { transactionId, sentAt, summary = transferOf(entry, networkId) } = entry;
      return [{ transactionId, sentAt, summary, status: found?.status }];
    }),
  );
  return payments.flat();
}

/** Rekeyings of the account that were submitted and may still be confirmed, with the new auth address. */
export async function findOpenRekeyings(
  address: string,
): Promise<{ networkId: NetworkId; authAddress: string }[]> {
  const unconfirmed = await journal.findUnconfirmed(address);
  const open = await Promise.all(
    unconfirmed.map(async (entry) => {
      const rekeyings = [entry, ...(entry.alternatives ?? [])]
        .flatMap(transactionsOf)
        .flatMap((txn) => {
          const networkId = networkOfTransaction(txn);
          const authAddress = txn.rekeyTo?.toString();
          return authAddress && networkId ? { networkId, authAddress } : [];
        });
      const found = rekeyings.length > 0 && (await refreshEntry(entry));
      return found && !isOpen(found) ? [] : rekeyings;
    }),
  );
  return open.flat();
}

/** For an asset only the recipient is given: its decimals, which the amount needs, are not in the transaction. */
function transferOf(entry: JournalEntry, networkId: NetworkId): string | undefined {
  const { payment, assetTransfer } = transactionsOf(entry)[0] ?? {};
  const receiver = payment?.receiver ?? assetTransfer?.receiver;
  if (!receiver) return undefined;
  const to = formatAddress(receiver.toString());
  if (!payment?.amount) return `To ${to}`;
  return `${formatCoinsWithSymbol(payment.amount, networkId, formatExactCoins)} to ${to}`;
}
