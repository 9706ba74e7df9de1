import type { NetworkId } from '@/services/network/networks';
import type { BuiltTransaction } from '@/services/transactions/types';

/** Everything about a request that the wallet builds, signs and submits, the same for every kind of signer. */
export interface SendRequest<T extends BuiltTransaction = BuiltTransaction> {
  /**
   * What it is about: for a payment, all that it contains; for a swap or a claim, the account; for a change of an account's
   * state, what it changes. Only one transaction with the same key can be unclear at a time.
   */
  key: string;
  /** Tells apart requests with the same key. Unlike the summary, it doesn't depend on the number format. */
  content?: string;
  /** The id of an equal transaction that has gone through and is made again on purpose. */
  repeats?: string;
  /**
   * For changes of the account's state, such as its key or an opt-in: reads whether it is as requested. This decides what is
   * left to do, and not an earlier transaction, as the state may have been changed back since, also by another phone.
   */
  isInEffect?: () => Promise<boolean>;
  build: () => Promise<T>;
  /** The active network when absent. */
  networkId?: NetworkId;
  /** The cost that the user has seen. */
  maxCost?: bigint;
  /** For the user: what is sent and to whom, for example "10 ZUN to bob.zun". */
  summary?: string;
  /** Whose balances change, besides the sender's. */
  parties?: string[];
  /** For the limits on payments. The amount is in base units. */
  counted?: { to: string; amount: string };
  /** How often it is submitted if a node doesn't accept it at once. */
  attempts?: number;
  /** False if it is enough that a node has accepted the transaction. */
  awaitsConfirmation?: boolean;
  /** Context for error messages, for example "Rekey transaction failed". */
  failure?: string;
}
