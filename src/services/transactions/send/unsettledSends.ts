import { base64ToBytes, bytesToBase64, decodeUnsignedTransaction, type Transaction } from 'algosdk';

import { storage } from '@/platform/adapters';
import { taskQueue } from '@/utils/async/taskQueue';

const KEY = 'zun_unsettled_sends';
/** No transaction can be confirmed that long after it was built. */
const LIFETIME = 24 * 3_600_000;

interface UnsettledSend {
  /** ms since the epoch */
  timestamp: number;
  /** Unsigned, base64, in the order of the group. */
  transactions: string[];
}

/** By the request's key. In memory the latest state, also when a write fails. */
let journal: Record<string, UnsettledSend> | undefined;
const queued = taskQueue();

/**
 * What was submitted and whose outcome nobody was told: the answer was lost, the screen had gone, the
 * app was ended. The same request made again finds its transaction here and brings that one to its end,
 * instead of paying a second time.
 */
export const unsettledSends = {
  async find(key: string): Promise<{ timestamp: number; transactions: Transaction[] } | undefined> {
    const entry = (await queued(read))[key];
    if (!entry || !isRecent(entry)) return undefined;
    const { timestamp, transactions } = entry;
    return {
      timestamp,
      transactions: transactions.map((txn) => decodeUnsignedTransaction(base64ToBytes(txn))),
    };
  },

  remember(key: string, transactions: readonly Transaction[]): Promise<void> {
    const encoded = transactions.map((txn) => bytesToBase64(txn.toByte()));
    return change((entries) => {
      const live = Object.entries(entries).filter(([, entry]) => isRecent(entry));
      const added = { timestamp: Date.now(), transactions: encoded };
      return { ...Object.fromEntries(live), [key]: added };
    });
  },

  forget(key: string): Promise<void> {
    return change(({ [key]: _, ...others }) => others);
  },
};

const isRecent = ({ timestamp }: UnsettledSend) => Date.now() - timestamp < LIFETIME;

/** A full disk must not stop a payment: the memory still guards it until the app ends. */
const change = (update: (entries: NonNullable<typeof journal>) => NonNullable<typeof journal>) =>
  queued(async () => {
    journal = update(await read());
    await storage
      .setItem(KEY, JSON.stringify(journal))
      .catch((error) => console.warn('[TransactionService] Failed to note a payment:', error));
  });

async function read(): Promise<NonNullable<typeof journal>> {
  if (journal) return journal;
  const text = await storage.getItem(KEY);
  try {
    return (journal = JSON.parse(text ?? '{}'));
  } catch (error) {
    // It will never be readable again, and must not stop all payments for good
    console.error('[TransactionService] The journal of payments is damaged:', error);
    return (journal = {});
  }
}
