import { messagingRisk } from '@/services/transactions/review/messagingNotes';
import {
  type Correction,
  findCorrection,
  isPromised,
  toldNow,
} from '@/services/transactions/send/journal/corrections';
import { journal } from '@/services/transactions/send/journal/journal';
import type { JournalEntry } from '@/services/transactions/send/journal/journalEntry';
import { transactionsOf } from '@/services/transactions/send/journal/signedTransactions';
import { lookUpWithRivals } from '@/services/transactions/send/lookUp/lookUpEntry';
import { transactionHooks } from '@/services/transactions/transactionHooks';
import { wait } from '@/utils/async/wait';

const FIRST_DELAY_MS = 15_000;
const MAX_DELAY_MS = 120_000;

let isFollowing = false;
const reported = new Set<string>();

/**
 * Looks after everything that the user was told was sent or refused, until the chain has ended it. If it has ended otherwise,
 * the user learns of it. Does nothing in tests that don't set `reportCorrection`.
 */
export async function followPayments(): Promise<void> {
  const { reportCorrection } = transactionHooks;
  if (isFollowing || !reportCorrection) return;
  isFollowing = true;
  for (let delay = FIRST_DELAY_MS; ; delay = Math.min(2 * delay, MAX_DELAY_MS)) {
    try {
      await Promise.all((await journal.findAll()).filter(isPromised).map(lookUpWithRivals));
      const all = await journal.findAll();
      for (const entry of all) {
        const correction = findCorrection(entry, all);
        if (correction) reportOnce(correction, reportCorrection);
      }
      if (!all.some(isPromised)) break;
    } catch (error) {
      console.warn('[TransactionService] Failed to follow payments:', error);
    }
    await wait(delay);
  }
  isFollowing = false;
}

function reportOnce(
  correction: Correction,
  reportCorrection: (correction: Correction) => Promise<void>,
): void {
  const { entry, instead } = correction;
  if (reported.has(entry.transactionId)) return;
  reported.add(entry.transactionId);
  // If the app is closed before the user has read it, it is reported again
  const reading = isMessage(entry) ? Promise.resolve() : reportCorrection(correction);
  void reading.then(() =>
    [entry, instead].forEach((one) => one && void journal.update(one.transactionId, toldNow)),
  );
}

/** The chat itself shows what has become of it. */
const isMessage = (entry: JournalEntry) =>
  transactionsOf(entry).some(({ payment, note }) => payment?.amount === 0n && messagingRisk(note));
