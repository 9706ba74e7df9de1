import type { SendRequest } from '@/services/transactions/sendRequest';
import type { TransactionStatus } from './transactionStatus';

/** One signed transaction or group. */
export interface SentTransaction extends Pick<SendRequest, 'content' | 'summary'> {
  /** For a group, the id of its first transaction. */
  transactionId: string;
  /** The signed transactions in Base64, in group order, so that they can be submitted again without signing again. */
  signed: string[];
  /** When it was first submitted, in ms since the epoch. */
  sentAt: number;
  /** What the user was last told about it. Absent as long as that was only that nobody knows. */
  told?: 'sent' | 'failed';
}

export interface JournalEntry
  extends SentTransaction, Pick<SendRequest, 'key' | 'parties' | 'counted'> {
  /** The sender. */
  address: string;
  status: TransactionStatus;
  /** Why a node has refused it, if one has. */
  refusal?: string;
  /** When it was known that it had expired. */
  expiredAt?: number;
  /** It changes the account's state, such as its key. */
  isStateChange?: boolean;
  /**
   * The other transactions for the same purpose: of all these and this one, the chain confirms at most one. For example
   * earlier changes that this one replaces, or an equal payment from another phone.
   */
  alternatives?: SentTransaction[];
}

/** As stored by earlier versions, which had other words for how far a transaction had come. */
interface OldEntry extends Omit<JournalEntry, 'status' | 'alternatives'> {
  status?: undefined;
  state: keyof typeof statuses;
  failedAt?: number;
  /** The id of the transaction instead of which this one was confirmed. */
  insteadOf?: string;
  isGivenUp?: boolean;
  isUnclear?: boolean;
}

const statuses = {
  submitted: 'unknown',
  taken: 'pending',
  failed: 'expired',
  expired: 'expired',
  confirmed: 'confirmed',
} as const satisfies Record<string, TransactionStatus>;

/** Empty if the entry doesn't matter any more. */
export function readStoredEntry(stored: JournalEntry | OldEntry): JournalEntry[] {
  if (stored.status) return [stored];
  const { state, failedAt, insteadOf, isGivenUp, isUnclear, ...entry } = stored;
  if (isGivenUp) return [];
  const { sentAt, signed, isStateChange } = entry;
  const status = statuses[state];
  const [, wanted, holding] = entry.key.match(/^(held|removed)(:.*)/) ?? [];
  // The first versions only noted what the user had not been told
  const wasToldAtOnce = isStateChange === undefined && !isUnclear && status !== 'unknown';
  return [
    {
      ...entry,
      status,
      expiredAt: failedAt,
      isStateChange: isStateChange ?? !!wanted,
      ...(wasToldAtOnce && status !== 'expired' && { told: 'sent' }),
      ...(wanted && { key: `holding${holding}`, content: wanted }),
      ...(insteadOf && { alternatives: [{ transactionId: insteadOf, signed, sentAt }] }),
    },
  ];
}
