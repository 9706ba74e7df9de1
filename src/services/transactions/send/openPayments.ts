import { base64ToBytes, bytesToBase64, decodeSignedTransaction, type Transaction } from 'algosdk';

import { formatAddress } from '@/services/network/names/addressDisplay';
import { networkOfGenesisHash } from '@/services/network/genesisHashes';
import { NetworkService } from '@/services/network/NetworkService';
import { getNetworkConfig, type NetworkId } from '@/services/network/networks';
import { toTypedText } from '@/utils/numbers/decimalAmount';
import { journal, type JournalEntry } from './journal';
import { lookUp } from './submitting';

export interface OpenPayment {
  transactionId: string;
  /** "10 ZUN for UNIT", or what goes to whom; absent for a call. */
  summary?: string;
  sentAt: number;
  /** It can't go through any more. */
  isExpired: boolean;
}

/** What an account sent on a network and no history shows yet. Sends nothing, and guards all that was guarded. */
export async function findOpenPayments(
  address: string,
  networkId: NetworkId,
): Promise<OpenPayment[]> {
  const open = (await journal.findOpen(address)).filter(
    (entry) => networkOf(firstOf(entry)) === networkId,
  );
  const network = NetworkService.getInstance(networkId).pinned();
  const payments = await Promise.all(
    open.map(async (entry) => {
      const fate = await lookUp(entry, network);
      // Whoever was told already need not ask again
      if (fate === 'confirmed' && entry.isOpen)
        for (const state of [fate, 'seen'] as const)
          await journal.advance(entry.transactionId, state);
      const { transactionId, sentAt, summary = transferOf(entry, networkId) } = entry;
      return { transactionId, sentAt, summary, fate, isExpired: fate === 'expired' };
    }),
  );
  return payments.filter(({ fate }) => fate !== 'confirmed').map(({ fate: _, ...open }) => open);
}

/** Who will sign for an account once its latest rekeyings are confirmed, which they may still be. */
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
      const fate = await lookUp(entry, NetworkService.getInstance(networkId).pinned());
      return fate === 'confirmed' || fate === 'expired' ? [] : [{ networkId, authAddress }];
    }),
  );
  return open.flat();
}

const networkOf = ({ genesisHash }: Transaction) =>
  networkOfGenesisHash(bytesToBase64(genesisHash!));

const firstOf = ({ signed }: JournalEntry) =>
  decodeSignedTransaction(base64ToBytes(signed[0]!)).txn;

/** How an asset is divided its transfer doesn't tell. */
function transferOf(entry: JournalEntry, networkId: NetworkId): string | undefined {
  const { payment, assetTransfer } = firstOf(entry);
  const receiver = payment?.receiver ?? assetTransfer?.receiver;
  if (!receiver) return undefined;
  const to = formatAddress(receiver.toString());
  if (!payment?.amount) return `To ${to}`;
  return `${toTypedText(payment.amount, 6)} ${getNetworkConfig(networkId).currency} to ${to}`;
}
