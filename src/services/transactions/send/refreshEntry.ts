import { findWithSameLease } from './findWithSameLease';
import { journal } from './journal';
import type { JournalEntry } from './journalEntry';
import { isLeaseTaken } from './lease';
import { noteStatus } from './noteStatus';
import { readStatus } from './readStatus';
import { expiryOf, networkOf, transactionsOf } from './signedTransactions';
import { isOpen, type TransactionStatus } from './transactionStatus';

/**
 * Asks the network what has become of an entry's transactions, and notes it in the journal. Returns the entry as it is then,
 * or undefined if that can't be found out. Submits nothing, and never rejects.
 */
export async function refreshEntry(known: JournalEntry): Promise<JournalEntry | undefined> {
  // More may be known by now, for example of another phone
  const entry = (await journal.findById(known.transactionId)) ?? known;
  if (!isOpen(entry)) return entry;
  try {
    const { transactionId, status } = await findOnNetwork(entry);
    return await noteStatus({ ...entry, transactionId }, status);
  } catch {
    return undefined;
  }
}

interface Found {
  transactionId: string;
  status: TransactionStatus;
}

/** The one of an entry's transactions that the network has. If it has none of them, the latest one. */
async function findOnNetwork(entry: JournalEntry): Promise<Found> {
  const network = networkOf(entry);
  const own = await Promise.all(
    [entry, ...(entry.alternatives ?? [])].map(async (sent): Promise<Found> => {
      const { transactionId } = sent;
      return { transactionId, status: await readStatus(transactionId, expiryOf(sent), network) };
    }),
  );
  const having = (wanted: TransactionStatus) => own.find(({ status }) => status === wanted);
  const known = having('confirmed') ?? having('pending');
  if (known) return known;
  const status = having('unknown') ? 'unknown' : 'expired';
  // Only equal requests have the same lease on another phone, and each change of an account's state has its own
  const other = entry.isStateChange
    ? undefined
    : await findOfOtherPhone(entry).catch((error) => {
        if (status === 'expired' || isLeaseTaken(entry.refusal)) throw error;
      });
  return other ?? { transactionId: entry.transactionId, status };
}

/** An equal transaction that another phone has sent, or this very one if only the search by its lease finds it. */
async function findOfOtherPhone(entry: JournalEntry): Promise<Found | undefined> {
  const members = transactionsOf(entry);
  const found = await findWithSameLease(members, networkOf(entry));
  if (!found) return undefined;
  if (members.some((member) => member.txID() === found.transactionId))
    return { ...found, transactionId: entry.transactionId };
  const { transactionId, sentAt, status } = found;
  const { signed, content, summary } = entry;
  await journal.update(entry.transactionId, ({ alternatives = [] }) => ({
    alternatives: [...alternatives, { transactionId, sentAt, signed, content, summary }],
  }));
  return { transactionId, status };
}
