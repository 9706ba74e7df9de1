import { readPayer } from '@/services/transactions/refusals';
import { secondsOf } from '@/services/network/roundTime';
import { withTimeLimit } from '@/utils/async/withTimeLimit';
import { followPayments } from './followPayments';
import { journal } from './journal';
import type { JournalEntry } from './journalEntry';
import { isLeaseTaken } from './lease';
import type { SendOutcome } from './outcome';
import { readConfirmationTime } from './readStatus';
import { countRemainingRounds, networkOf } from './signedTransactions';

/** The user doesn't wait longer for details. */
const MAX_DETAILS_MS = 3_000;

/** What the user is told of an entry. Notes that they know it then, and follows it as long as it can still change. */
export async function tellOutcome(entry: JournalEntry): Promise<SendOutcome> {
  const { transactionId, status } = entry;
  if (status === 'unknown') return { ...identify(entry), status, ...(await describeOpen(entry)) };
  const told = status === 'pending' || status === 'confirmed' ? 'sent' : 'failed';
  await journal.update(transactionId, () => ({ told }));
  void followPayments();
  return { ...identify(entry), status, ...(status === 'refused' && (await explain(entry))) };
}

/** The same if nothing new was sent because of this entry. */
export async function tellEarlierOutcome(entry: JournalEntry): Promise<SendOutcome> {
  const { transactionId, status, sentAt, isStateChange } = entry;
  const earlier = { ...identify(entry), sentAt, isEarlier: true } as const;
  if (status === 'pending') return { ...earlier, status: isStateChange ? 'overtaken' : 'pending' };
  if (status !== 'confirmed')
    return {
      ...earlier,
      ...(await describeOpen(entry)),
      status: isStateChange ? 'overtaken' : 'unknown',
    };
  await journal.update(transactionId, () => ({ told: 'sent' }));
  if (isStateChange) return { ...earlier, status: 'overtaken' };
  const confirmedAt = readConfirmationTime(transactionId, networkOf(entry)).catch(() => undefined);
  return {
    ...earlier,
    status,
    // By the clock of the chain, as that of the phone may be wrong
    sentAt: (await withTimeLimit(confirmedAt, MAX_DETAILS_MS)) ?? sentAt,
    count: await journal.countEqual(entry),
  };
}

const identify = ({ transactionId, summary }: JournalEntry) => ({
  transactionId,
  ...(summary && { summary }),
});

/** Until when it can still be confirmed, and why a node has refused it. */
async function describeOpen(entry: JournalEntry): Promise<Partial<SendOutcome>> {
  const counting = countRemainingRounds(entry).catch(() => undefined);
  const rounds = await withTimeLimit(counting, MAX_DETAILS_MS);
  return {
    ...(!journal.isStored() && { isNotRecorded: true }),
    ...(rounds && { until: Date.now() + secondsOf(rounds) * 1000 }),
    // What would have to change no longer matters once it can't be confirmed any more
    ...(rounds !== 0 && (await explain(entry))),
  };
}

async function explain(entry: JournalEntry): Promise<Partial<SendOutcome>> {
  const { refusal, address } = entry;
  // That may have been this very one: phones repeat a request by themselves if its connection breaks
  if (isLeaseTaken(refusal)) return {};
  return refusal ? { refusal, payer: await readPayer(networkOf(entry), address, refusal) } : {};
}
