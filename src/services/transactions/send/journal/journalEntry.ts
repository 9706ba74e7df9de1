import type { NetworkId } from '@/services/network/networks';
import type { SendRequest } from '@/services/transactions/sendRequest';
import { VALIDITY_ROUNDS } from '@/services/transactions/validity';
import type { TransactionStatus } from './transactionStatus';

/** One transaction or group, what is known of it, and what the user was told. */
export interface JournalEntry extends Pick<
  SendRequest,
  'key' | 'content' | 'summary' | 'parties' | 'counted'
> {
  /** For a group, the id of its first transaction. */
  transactionId: string;
  /** The sender. */
  address: string;
  networkId: NetworkId;
  /** In Base64, in group order, so that they can be submitted again without signing again. */
  signed: string[];
  /** The last round in which it can be confirmed. A group is only confirmed as a whole. */
  lastValid: number;
  /** The chain accepts nothing else with the same lease until the round `lastValid`. Absent for claims. */
  lease?: { id: string; lastValid: number };
  /** When it was first submitted, in ms since the epoch. */
  sentAt: number;
  status: TransactionStatus;
  /** Why a node has refused it, if one has. */
  refusal?: string;
  /** When it was known that it was confirmed or had expired. */
  endedAt?: number;
  /** What the user was last told about it. Absent as long as that was only that nobody knows. */
  told?: 'sent' | 'failed';
  /** It changes the account's state, such as its key. Then its request has `isInEffect`. */
  isStateChange?: boolean;
  /** It can't be confirmed any more, and nobody can say whether it was before. It no longer holds back others. */
  isGivenUp?: true;
  /** An equal payment from another phone with the same keys, which is confirmed. Its bytes aren't known. */
  isFromOtherPhone?: true;
}

/** In how many rounds it can still be confirmed. 0 if it can't any more, and undefined if the last round isn't known. */
export const remainingRounds = (
  { lastValid }: JournalEntry,
  lastRound: number | undefined,
): number | undefined =>
  lastRound === undefined ? undefined : Math.max(0, lastValid - lastRound + 1);

/** See `rekeyOf`. */
export const isRekeying = ({ key }: JournalEntry): boolean => key.startsWith('rekey:');

const haveSameLease = (one: JournalEntry, other: JournalEntry) =>
  one.key === other.key && !!one.lease && one.lease.id === other.lease?.id;

/** Whether the chain confirms at most one of the two, ever. */
export const areRivals = (one: JournalEntry, other: JournalEntry) =>
  haveSameLease(one, other) && one.lease!.lastValid === other.lease!.lastValid;

/**
 * The transaction that was confirmed instead of this one, because it has the same lease: a rival, or an equal payment from
 * another phone.
 */
export const findConfirmedInstead = (
  all: readonly JournalEntry[],
  entry: JournalEntry,
): JournalEntry | undefined =>
  entry.status === 'confirmed'
    ? undefined
    : all.find(
        (other) =>
          other.status === 'confirmed' &&
          haveSameLease(other, entry) &&
          // Otherwise the lease of one of them had ended when the other was made
          Math.abs(other.lease!.lastValid - entry.lease!.lastValid) < VALIDITY_ROUNDS,
      );
