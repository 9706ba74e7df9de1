import type { modelsv2, Transaction } from 'algosdk';

import { type NodeAccount, readAccount } from './accounts';
import type { Connection, KnownRekeyInfo } from './connection';
import { assertAddress, logAndRethrow } from '@/services/network/api/failures';
import type { RekeyInfo } from '@/services/network/types';
import { unlessSlow } from '@/utils/async/unlessSlow';

const CACHE_DURATION = 10_000;
const RECENT_PAYMENTS = 50;

/**
 * The accounts that may have been rekeyed since the app was started. Their signer is always asked for: the wallet doesn't know
 * at once when a rekeying is confirmed, and not at all if a dApp or another phone submits it.
 */
const accountsToAskFor = new Set<string>();

/** Call this before the transactions can be confirmed. */
export const expectRekeyings = (transactions: readonly Transaction[]): void =>
  doubtSigners(transactions.filter(({ rekeyTo }) => rekeyTo));

/** Call this after the transactions were refused: the reason may be that their senders were rekeyed. */
export function doubtSigners(transactions: readonly Transaction[]): void {
  for (const { sender } of transactions) accountsToAskFor.add(sender.toString());
}

/** If the transaction is a confirmed rekeying, it counts although other nodes may not know it yet. */
export function rememberRekeying(
  connection: Connection,
  { confirmedRound, txn }: modelsv2.PendingTransactionResponse,
): void {
  if (!confirmedRound || !txn.txn.rekeyTo) return;
  expectRekeyings([txn.txn]); // it may be an old one, and another has followed
  const [address, signer] = [txn.txn.sender.toString(), txn.txn.rekeyTo.toString()];
  const round = Number(confirmedRound);
  const known = connection.rekeyInfo.get(address);
  if (known && known.round >= round) return;
  const authAddress = signer === address ? undefined : signer;
  void rememberRekeyInfo(connection, address, { authAddress, round }, true);
}

/** `skipTime` leaves out the search for the time of the rekeying, as signing should not wait for it. */
export function readRekeyInfo(
  connection: Connection,
  address: string,
  skipTime = false,
): Promise<RekeyInfo> {
  return logAndRethrow(
    'Failed to check rekey status:',
    'Failed to check rekey status',
    async () => {
      assertAddress(address);
      const cached = connection.rekeyInfo.get(address);
      if (isRecent(cached) && !accountsToAskFor.has(address)) return cached.info;
      const account = await readAccount(connection, address, { holdings: false });
      return rememberRekeyInfo(connection, address, account, skipTime);
    },
  );
}

/** When an address can't be read, the last known info is returned, or the address is missing if there is none. */
export async function readRekeyInfos(
  connection: Connection,
  addresses: string[],
): Promise<Record<string, RekeyInfo>> {
  const infos = await Promise.all(
    addresses.map(async (address) => {
      try {
        return await readRekeyInfo(connection, address);
      } catch (error) {
        console.error(`Failed to check rekey status for ${address}:`, error);
        return connection.rekeyInfo.get(address)?.info;
      }
    }),
  );
  return Object.fromEntries(
    addresses.flatMap((address, i) => (infos[i] ? [[address, infos[i]]] : [])),
  );
}

/**
 * Caches and returns the rekey info that follows from an account record. One of a later round counts more: the answer may have
 * taken long, or come from a node that is behind.
 */
export async function rememberRekeyInfo(
  connection: Connection,
  address: string,
  { authAddress, round }: Pick<NodeAccount, 'authAddress' | 'round'>,
  skipTime = false,
): Promise<RekeyInfo> {
  const known = connection.rekeyInfo.get(address);
  if (isRecent(known) && known.round > round) return known.info;
  const entry = { info: toRekeyInfo(authAddress, known?.info), round, readAt: Date.now() };
  connection.rekeyInfo.set(address, entry);
  if (!authAddress || entry.info.rekeyedAt || skipTime) return entry.info;

  const info = {
    ...entry.info,
    rekeyedAt: await unlessSlow(findRekeyTime(connection, address, authAddress)), // balances wait for it
  };
  // Not if there is a newer entry: the account may have been rekeyed again meanwhile
  if (connection.rekeyInfo.get(address) === entry)
    connection.rekeyInfo.set(address, { ...entry, info });
  return info;
}

const isRecent = (entry: KnownRekeyInfo | undefined): entry is KnownRekeyInfo =>
  !!entry && Math.abs(Date.now() - entry.readAt) < CACHE_DURATION;

function toRekeyInfo(authAddress: string | undefined, previous: RekeyInfo | undefined): RekeyInfo {
  if (!authAddress) return { isRekeyed: false };
  const rekeyedAt = previous?.authAddress === authAddress ? previous.rekeyedAt : undefined;
  return { isRekeyed: true, authAddress, rekeyedAt };
}

async function findRekeyTime(
  { indexer }: Connection,
  address: string,
  authAddress: string,
): Promise<number | undefined> {
  try {
    const { transactions } = await indexer
      .lookupAccountTransactions(address)
      .txType('pay')
      .limit(RECENT_PAYMENTS)
      .do();
    const rekeying = transactions.find((row) => row.rekeyTo?.toString() === authAddress);
    return rekeying?.roundTime ? rekeying.roundTime * 1000 : undefined;
  } catch (error) {
    console.error('Failed to fetch rekey timestamp:', error);
    return undefined;
  }
}
