import type { JournalEntry } from '@/services/transactions/send/journal/journalEntry';

/** An entry of the journal of payments. What a test is about goes into `fields`. */
export const journalEntry = (fields: Partial<JournalEntry> = {}): JournalEntry => ({
  key: 'K',
  address: 'A',
  networkId: 'zun-mainnet',
  transactionId: 'ID',
  signed: [],
  lastValid: 500,
  sentAt: Date.now(),
  status: 'unknown',
  ...fields,
});
