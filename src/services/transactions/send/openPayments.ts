import { formatCoinsWithSymbol } from '@/services/network/formatCoinsWithSymbol';
import { formatAddress } from '@/services/network/names/addressDisplay';
import type { NetworkId } from '@/services/network/networks';
import { networkOfTransaction } from '@/services/transactions/requestNetwork';
import { formatExactCoins } from '@/utils/numbers/formatting';
import { journal, type JournalEntry } from './journal';
import { lookUp, transactionsOf } from './lookUp';

export interface OpenPayment {
  transactionId: string;
  /** For example "10 ZUN for UNIT" or "10 ZUN to ABC…"; absent for an application call. */
  summary?: string;
  sentAt: number;
  /** "expired": it can no longer be confirmed. "unknown": this can't be found out at the moment. */
  status: 'pending' | 'expired' | 'unknown';
}

/** What an account has sent on a network that isn't known to be confirmed. Looks it up first, but submits nothing. */
export async function findOpenPayments(
  address: string,
  networkId: NetworkId,
): Promise<OpenPayment[]> {
  const open = (await journal.findUnconfirmed(address)).filter(
    (entry) => networkOfTransaction(firstOf(entry)) === networkId,
  );
  const payments = await Promise.all(
    open.map(async (entry): Promise<OpenPayment[]> => {
      const { status = 'unknown' } = await lookUp(entry);
      if (status === 'confirmed') return [];
      const { transactionId, sentAt, summary = transferOf(entry, networkId) } = entry;
      const payment = { transactionId, sentAt, summary };
      return [{ ...payment, status: status === 'notFound' ? 'pending' : status }];
    }),
  );
  return payments.flat();
}

/** Rekeyings of the account that were submitted and may still be confirmed, with the new auth address. */
export async function findOpenRekeyings(
  address: string,
): Promise<{ networkId: NetworkId; authAddress: string }[]> {
  const rekeyings = (await journal.findUnconfirmed(address)).flatMap((entry) => {
    const txn = firstOf(entry);
    const networkId = networkOfTransaction(txn);
    const authAddress = txn?.rekeyTo?.toString();
    return authAddress && networkId ? { entry, networkId, authAddress } : [];
  });
  const open = await Promise.all(
    rekeyings.map(async ({ entry, networkId, authAddress }) => {
      const { status } = await lookUp(entry);
      return status === 'confirmed' || status === 'expired' ? [] : [{ networkId, authAddress }];
    }),
  );
  return open.flat();
}

const firstOf = (entry: JournalEntry) => transactionsOf(entry)[0];

/** For an asset only the recipient is given: its decimals, which the amount needs, are not in the transaction. */
function transferOf(entry: JournalEntry, networkId: NetworkId): string | undefined {
  const { payment, assetTransfer } = firstOf(entry) ?? {};
  const receiver = payment?.receiver ?? assetTransfer?.receiver;
  if (!receiver) return undefined;
  const to = formatAddress(receiver.toString());
  if (!payment?.amount) return `To ${to}`;
  return `${formatCoinsWithSymbol(payment.amount, networkId, formatExactCoins)} to ${to}`;
}
