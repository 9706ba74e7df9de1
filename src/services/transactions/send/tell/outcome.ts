import type { Payer } from '@/services/transactions/refusals';
import type { TransactionStatus } from '@/services/transactions/send/journal/transactionStatus';

/** What the user is told of a request, or of a transaction that was finished. Plain data, as routes contain it. */
export interface SendOutcome {
  /**
   * Besides what is known of the transaction:
   *
   * - inEffect: the account is already as requested, so nothing was signed, and the id is empty
   * - overtaken: another one comes first, for example an earlier change of the same thing. Nothing new was sent, and the rest
   *   is about that one
   */
  status: TransactionStatus | 'inEffect' | 'overtaken';
  /** For a group, the id of its first transaction. */
  transactionId: string;
  /** What was sent, and to whom, for example "10 ZUN to bob.zun". */
  summary?: string;
  /** When it was sent, in ms since the epoch. Absent if that was just now. */
  sentAt?: number;
  /** Nothing new was signed or sent, because of this earlier transaction. */
  isEarlier?: true;
  /** How many equal ones have gone through within the last day. Only set if `isEarlier`. */
  count?: number;
  /** Why a node has refused it, and whose transaction it was. */
  refusal?: string;
  payer?: Payer;
  /** Until when it can still be confirmed, in ms since the epoch. Absent if that isn't known. */
  until?: number;
  /** The journal could not be stored, so it can't be finished after a restart of the app. */
  isNotRecorded?: true;
}

/** It is on its way or on the chain, and not from earlier. */
export const isSent = ({ status, isEarlier }: SendOutcome) =>
  !isEarlier && (status === 'pending' || status === 'confirmed');

/** What was requested is done or on its way, now or from earlier. */
export const isFulfilled = (outcome: SendOutcome) =>
  isSent(outcome) || outcome.status === 'confirmed' || outcome.status === 'inEffect';

/** It may have been sent, and can be finished with `finishTransaction`. */
export const isUnclear = ({ status, isEarlier }: SendOutcome) =>
  status === 'unknown' || (status === 'pending' && !!isEarlier);

/** Nothing was sent, and the user can make the request again. */
export const hasFailed = (outcome: SendOutcome) => !isFulfilled(outcome) && !isUnclear(outcome);
