import { isLeaseTaken } from '@/services/transactions/refusals';
import { journal } from '@/services/transactions/send/journal/journal';
import type { JournalEntry } from '@/services/transactions/send/journal/journalEntry';
import { noteStatus } from '@/services/transactions/send/journal/noteStatus';
import { networkOf, transactionsOf } from '@/services/transactions/send/journal/signedTransactions';
import { isOpen } from '@/services/transactions/send/journal/transactionStatus';
import { findWithSameLease } from './findWithSameLease';
import { readStatus } from './readStatus';

/**
 * Asks the network what has become of a transaction, and notes it in the journal. Returns the entry as it is then, or
 * undefined if that can't be found out. Submits nothing, and never rejects.
 */
export async function lookUpEntry(known: JournalEntry): Promise<JournalEntry | undefined> {
  const entry = (await journal.findById(known.transactionId)) ?? known;
  if (!isOpen(entry)) return entry;
  try {
    const { transactionId, lastValid } = entry;
    const status = await readStatus(transactionId, BigInt(lastValid), networkOf(entry));
    if (status === 'confirmed' || status === 'pending') return await noteStatus(entry, status);
    const found = (await lookForOtherPhone(entry)) ?? status;
    // That no node has it is only news if one had it before. Meanwhile one may have refused it
    return found === 'unknown' && entry.status !== 'pending'
      ? ((await journal.findById(transactionId)) ?? entry)
      : await noteStatus(entry, found);
  } catch {
    return undefined;
  }
}

/** The same, after its rivals: if one of them was confirmed, this one has expired. */
export async function lookUpWithRivals(entry: JournalEntry): Promise<JournalEntry | undefined> {
  const rivals = await journal.findOpenRivals(entry);
  const [found] = await Promise.all([entry, ...rivals].map(lookUpEntry));
  return found && ((await journal.findById(entry.transactionId)) ?? found);
}

/**
 * Notes an equal payment that another phone with the same keys has made. Returns what that tells of this one: it has expired if
 * the lease of the other lasts as long, and is confirmed if only the search by its lease has found it.
 */
async function lookForOtherPhone(
  entry: JournalEntry,
): Promise<'confirmed' | 'expired' | undefined> {
  const { isStateChange, refusal, lease, key, content, summary, address, networkId } = entry;
  // Only equal payments have the same lease on another phone
  if (isStateChange || !lease) return undefined;
  const found = await findWithSameLease(transactionsOf(entry), networkOf(entry)).catch((error) => {
    // Then there is one, and this one must not be called unsent
    if (isLeaseTaken(refusal)) throw error;
  });
  if (!found) return undefined;
  const { transactionId, sentAt, lastValid } = found;
  // In a group only the last member has the lease, and the journal knows it by its first
  const isFound = (known: JournalEntry) =>
    known.transactionId === transactionId ||
    (known.lease?.id === lease.id &&
      transactionsOf(known).some((member) => member.txID() === transactionId));
  if (isFound(entry)) return 'confirmed';
  const about = { key, content, summary, address, networkId, transactionId, sentAt };
  const other: JournalEntry = {
    ...about,
    signed: [],
    lastValid,
    lease: { ...lease, lastValid },
    status: 'confirmed',
    endedAt: Date.now(),
    isFromOtherPhone: true,
  };
  await journal.add(other, (all) => all.find(isFound));
  return lastValid >= entry.lastValid ? 'expired' : undefined;
}
