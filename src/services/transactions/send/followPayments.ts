import { isOpen, journal, type JournalEntry } from './journal';
import { lookUp } from './lookUp';
import { transactionHooks } from './transactionHooks';

const FIRST_DELAY_MS = 15_000;
const MAX_DELAY_MS = 120_000;

let isFollowing = false;
const reported = new Set<string>();

/**
 * Looks after everything that the user was told was sent until the network has confirmed it. If it is lost instead, the
 * user learns of it. Does nothing in tests that don't set `reportLoss`.
 */
export async function followPayments(): Promise<void> {
  const { reportLoss } = transactionHooks;
  if (isFollowing || !reportLoss) return;
  isFollowing = true;
  for (let delay = FIRST_DELAY_MS; ; delay = Math.min(2 * delay, MAX_DELAY_MS)) {
    await Promise.all((await findUnconfirmed()).filter(isOpen).map(lookUp));
    const unconfirmed = await findUnconfirmed();
    for (const lost of unconfirmed.filter((entry) => !isOpen(entry))) {
      const { transactionId } = lost;
      if (reported.has(transactionId)) continue;
      reported.add(transactionId);
      // If the app is closed before the user has read it, it is reported again
      void reportLoss(lost).then(() => journal.markTold(transactionId, 'failed'));
    }
    if (!unconfirmed.some(isOpen)) break;
    await new Promise((resolve) => setTimeout(resolve, delay));
  }
  isFollowing = false;
}

const findUnconfirmed = async (): Promise<JournalEntry[]> =>
  (await journal.findUnconfirmed()).filter(({ told }) => told === 'sent');
