import { areRivals, type JournalEntry } from './journalEntry';
import { isOpen } from './transactionStatus';

/** A transaction that has ended in another way than the user was told. */
export interface Correction {
  entry: JournalEntry;
  /** The one that the chain has confirmed instead. */
  instead?: JournalEntry;
}

/** What somebody knows of a transaction who has been told how it stands now. */
export const toldNow = ({
  status,
  told,
}: Pick<JournalEntry, 'status' | 'told'>): Pick<JournalEntry, 'told'> => {
  if (status === 'unknown') return { told };
  return { told: status === 'pending' || status === 'confirmed' ? 'sent' : 'failed' };
};

/** The user was told how it stands, and it can still end otherwise. */
export const isPromised = (entry: JournalEntry) => isOpen(entry) && !!entry.told;

/**
 * Finds out whether the user has to be told that a transaction has ended otherwise. Not if an equal one or a newer wish took its
 * place: of two equal payments it doesn't matter which was confirmed, and whoever has chosen Carol's key after Bob's doesn't
 * miss Bob's.
 */
export function findCorrection(
  entry: JournalEntry,
  all: readonly JournalEntry[],
): Correction | undefined {
  const { status, told, content, sentAt } = entry;
  const rivals = all.filter(
    (other) => other !== entry && !other.isFromOtherPhone && areRivals(other, entry),
  );
  const takesPlace = (other: JournalEntry) => other.content === content || other.sentAt > sentAt;
  if (status === 'expired' && told === 'sent') {
    const instead = rivals.find((other) => other.status === 'confirmed');
    return instead && takesPlace(instead) ? undefined : { entry, instead };
  }
  const wasCalledSent = rivals.some((other) => other.told === 'sent' && takesPlace(other));
  return status === 'confirmed' && told === 'failed' && !wasCalledSent ? { entry } : undefined;
}
