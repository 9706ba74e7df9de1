import { base64ToBytes, bytesToBase64, decodeSignedTransaction, type Transaction } from 'algosdk';

import { formatCoinsWithSymbol } from '@/services/network/formatCoinsWithSymbol';
import { formatAddress } from '@/services/network/names/addressDisplay';
import { networkOfGenesisHash } from '@/services/network/genesisHashes';
import { NetworkService } from '@/services/network/NetworkService';
import type { NetworkId } from '@/services/network/networks';
import { formatExactCoins } from '@/utils/numbers/formatting';
import { journal, type JournalEntry } from './journal';
import { lookUpEntry } from './lookUpEntry';

export interface OpenPayment {
  transactionId: string;
  /** For example "10 ZUN for UNIT" or "10 ZUN to ABC…"; absent for an application call. */
  summary?: string;
  sentAt: number;
  /** "expired": it can no longer be confirmed. "unknown": this can't be found out at the moment. */
  status: 'pending' | 'expired' | 'unknown';
}

/** What an account has sent on a network that isn't known to be confirmed. Only reads, and submits nothing. */
export async function findOpenPayments(
  address: string,
  networkId: NetworkId,
): Promise<OpenPayment[]> {
  const open = (await journal.findOpen(address)).filter(
    (entry) => networkOf(firstOf(entry)) === networkId,
  );
  const network = NetworkService.getInstance(networkId).pinned();
  const payments = await Promise.all(
    open.map(async (entry): Promise<OpenPayment[]> => {
      const { status = 'unknown' } = await lookUpEntry(entry, network);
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
  const rekeyings = (await journal.findOpen(address)).flatMap((entry) => {
    const txn = firstOf(entry);
    const networkId = networkOf(txn);
    const authAddress = txn.rekeyTo?.toString();
    return authAddress && networkId ? { entry, networkId, authAddress } : [];
  });
  const open = await Promise.all(
    rekeyings.map(async ({ entry, networkId, authAddress }) => {
      const network = NetworkService.getInstance(networkId).pinned();
      const { status } = await lookUpEntry(entry, network);
      return status === 'confirmed' || status === 'expired' ? [] : [{ networkId, authAddress }];
    }),
  );
  return open.flat();
}

const networkOf = ({ genesisHash }: Transaction) =>
  networkOfGenesisHash(bytesToBase64(genesisHash!));

const firstOf = ({ signed }: JournalEntry) =>
  decodeSignedTransaction(base64ToBytes(signed[0]!)).txn;

/** For an asset only the recipient is given: its decimals, which the amount needs, are not in the transaction. */
function transferOf(entry: JournalEntry, networkId: NetworkId): string | undefined {
  const { payment, assetTransfer } = firstOf(entry);
  const receiver = payment?.receiver ?? assetTransfer?.receiver;
  if (!receiver) return undefined;
  const to = formatAddress(receiver.toString());
  if (!payment?.amount) return `To ${to}`;
  return `${formatCoinsWithSymbol(payment.amount, networkId, formatExactCoins)} to ${to}`;
}
