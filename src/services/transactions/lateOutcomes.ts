import type { TransactionStatus } from '@/services/transactions/send/journal/transactionStatus';
import { EventHub } from '@/utils/EventHub';

interface LateOutcome {
  transactionId: string;
  /** The sender. */
  address: string;
  status: TransactionStatus;
}

/** "corrected" is emitted if a transaction has ended otherwise than the user was told. Whoever shows its effect must update it. */
export const lateOutcomes = new EventHub<{ corrected: LateOutcome }>('lateOutcomes');
