import type { NetworkId } from '@/services/network/networks';
import { endOfRounds } from '@/services/network/roundTime';
import { readManyRekeys } from '@/services/secure/rekeysByNetwork';
import { journal } from '@/services/transactions/send/journal/journal';
import {
  type JournalEntry,
  remainingRounds,
} from '@/services/transactions/send/journal/journalEntry';
import { isOpen } from '@/services/transactions/send/journal/transactionStatus';
import { mayArrive } from '@/services/transactions/send/lookUp/openPayments';
import { readLastRound } from '@/services/transactions/send/lookUp/readStatus';
import { lookUpEntry } from '@/services/transactions/send/lookUp/lookUpEntry';
import { networkOf, transactionsOf } from '@/services/transactions/send/journal/signedTransactions';
import { unlessSlow } from '@/utils/async/unlessSlow';
import { formatRecentTime } from '@/utils/dateFormat';

/** Whose keys may sign for an account on one network. */
export interface SigningKeys {
  networkId: NetworkId;
  /** The address whose key signs now: the account's own one, unless it is rekeyed. Undefined if the network doesn't answer. */
  current?: string;
  /** The addresses to which it may still be rekeyed. */
  next: NextKey[];
}

export interface NextKey {
  /** The account's own address if a rekeying is reversed. */
  address: string;
  /** How long that can still go through, in ms since the epoch. Absent if the network doesn't say. */
  until?: number;
  /** That was confirmed a moment ago, and the node that names the present key may not know it yet. */
  isConfirmed: boolean;
}

/** For example " until 14:03", for the end of a sentence. */
export const describeUntil = ({ until }: NextKey): string =>
  until ? ` until ${formatRecentTime(until)}` : '';

/** A node behind the same URL may not know yet what another one has confirmed. */
const MAX_NODE_DELAY_MS = 30_000;

/**
 * Finds out whose keys may sign for accounts: on each of the networks, the one that it names now, asked afresh, and those to
 * which a rekeying of this wallet may still go through. Never rejects.
 */
export async function readSigningKeys(
  addresses: readonly string[],
  networkIds: readonly NetworkId[],
): Promise<SigningKeys[][]> {
  // First what is open: if it is confirmed meanwhile, the network's answer contains it
  const rekeyings = await findNextKeys(addresses, networkIds);
  const rekeys = await readManyRekeys(addresses, networkIds);
  return addresses.map((address, i) =>
    rekeys[i]!.map(({ networkId, authAddress = address, isUnanswered }) => {
      const current = isUnanswered ? undefined : authAddress;
      const next = rekeyings.filter(
        (rekeying) =>
          rekeying.account === address &&
          rekeying.networkId === networkId &&
          rekeying.address !== current,
      );
      return { networkId, current, next };
    }),
  );
}

/** The same for one account on one network. */
export const readSigningKeysOn = async (
  networkId: NetworkId,
  address: string,
): Promise<SigningKeys> => (await readSigningKeys([address], [networkId]))[0]![0]!;

interface Rekeying extends NextKey {
  /** The address of the account that is rekeyed. */
  account: string;
  networkId: NetworkId;
}

async function findNextKeys(
  addresses: readonly string[],
  networkIds: readonly NetworkId[],
): Promise<Rekeying[]> {
  const rekeyingsOf = (entry: JournalEntry) =>
    transactionsOf(entry).flatMap(({ sender, rekeyTo }) => {
      const account = sender.toString();
      return rekeyTo && addresses.includes(account) ? { account, address: rekeyTo.toString() } : [];
    });
  const all = await journal.findAll();
  const isRecent = ({ key, status, endedAt = 0 }: JournalEntry) =>
    status === 'confirmed' &&
    Math.abs(Date.now() - endedAt) < MAX_NODE_DELAY_MS &&
    !all.some((one) => one.key === key && one.status === status && one.endedAt! > endedAt);
  const candidates = all.filter(
    (entry) => (mayArrive(entry) || isRecent(entry)) && networkIds.includes(entry.networkId),
  );
  const found = await Promise.all(
    candidates.map(async (noted) => {
      const rekeyings = rekeyingsOf(noted);
      if (rekeyings.length === 0) return [];
      const [lastRound] = await Promise.all([
        unlessSlow(readLastRound(networkOf(noted))),
        unlessSlow(lookUpEntry(noted)),
      ]);
      const entry = (await journal.findById(noted.transactionId)) ?? noted;
      const rounds = remainingRounds(entry, lastRound);
      if (!isRecent(entry) && (!mayArrive(entry) || rounds === 0)) return [];
      const isConfirmed = !isOpen(entry);
      const until = rounds && !isConfirmed ? endOfRounds(rounds) : undefined;
      return rekeyings.map((one) => ({ ...one, networkId: entry.networkId, until, isConfirmed }));
    }),
  );
  return found.flat();
}
