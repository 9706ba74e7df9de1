import { isNeeded } from '@/services/transactions/send/journal/journal';
import {
  areRivals,
  findConfirmedInstead,
  type JournalEntry,
} from '@/services/transactions/send/journal/journalEntry';
import { isOpen } from '@/services/transactions/send/journal/transactionStatus';
import type { SendRequest } from '@/services/transactions/sendRequest';

/** What decides which earlier transactions matter for a request. */
export type RequestIdentity = Pick<JournalEntry, 'key' | 'content' | 'isStateChange'> &
  Pick<SendRequest, 'repeats'>;

/**
 * The earlier transactions that matter for a request: those that can still be confirmed, and then the latest equal one that
 * has gone through, unless it is made again on purpose.
 */
export function findEarlier(
  all: readonly JournalEntry[],
  request: RequestIdentity,
): JournalEntry[] {
  const { key, repeats, isStateChange } = request;
  const withKey = all.filter((entry) => entry.key === key);
  const isEqual = (entry: JournalEntry) => entry.content === request.content;
  /** The user doesn't know what has become of it. */
  const isUntold = ({ status, told }: JournalEntry) => status !== 'refused' && !told;
  const open = withKey.filter(
    (entry) =>
      isOpen(entry) &&
      !entry.isGivenUp &&
      (isStateChange || isEqual(entry) || isUntold(entry)) &&
      // An equal payment from another phone has its lease, and has gone through. That one matters instead
      !findConfirmedInstead(all, entry),
  );
  const latest = withKey.findLast((entry) => isEqual(entry) && entry.status === 'confirmed');
  const isAsked = latest && latest.transactionId !== repeats && isNeeded(latest, all);
  return isAsked ? [...open, latest] : open;
}

/**
 * Whether the next transaction of a request may take the place of an earlier one that can still be confirmed, with the same
 * lease: it was refused, and the user doesn't count on it, or of several changes of the same thing the newest counts.
 */
export const isReplaceable = (
  { status, told }: JournalEntry,
  { isStateChange }: RequestIdentity,
): boolean => isOpen({ status }) && (isStateChange || (status === 'refused' && told !== 'sent'));

/**
 * What has come in between while a transaction was built and signed, so that it must not be submitted: another one has used
 * its lease, or matters for its request.
 */
export const findObstacleTo =
  (entry: JournalEntry, request: RequestIdentity) =>
  (all: readonly JournalEntry[]): JournalEntry | undefined =>
    findConfirmedInstead(all, entry) ??
    findEarlier(all, request).find(
      (other) => !isReplaceable(other, request) || !areRivals(other, entry),
    );
