/*
 * Follows the chain and turns its confirmed transactions into table rows, listener calls and push
 * messages. A round listener starts the reading, and a cursor into the chain's history marks where
 * the last pass stopped. Each event is first stored, then handed to the listeners, and last
 * matched against subscriptions and the devices' push tokens. The tables are public mutable
 * arrays, so other code can add the subscriptions and tokens that the matching reads.
 */
import type { Chain } from '../chain/Chain.ts';
import type { ConfirmedTransaction } from '../chain/types.ts';
import { eventsOf } from './events.ts';
import type { ChainEvent } from './events.ts';
import { notificationsFor } from './notifications.ts';
import { PushService } from './PushService.ts';
import type { Row, TableName } from './tables.ts';

/** Public, like the real one: it identifies the project and grants no access. */
export const ANON_KEY = 'eyJhbGciOiJub25lIn0.eyJyb2xlIjoiYW5vbiJ9.ZGV2bmV0';

/** The wallet's hosted back end: reads the Zun chain and notifies the subscribed devices. */
export class Backend {
  readonly rows: Record<TableName, Row[]> = {
    messages: [],
    message_keys: [],
    wallet_events: [],
    push_tokens: [],
    account_subscriptions: [],
  };
  readonly push = new PushService();
  /** Called with every new row of wallet_events */
  readonly listeners = new Set<(row: Row) => void>();
  readonly #chain: Chain;
  /**
   * Index in history of the next transaction to read; it stays put during a delay, so nothing is
   * skipped.
   */
  #transactionsRead = 0;
  #lastEventId = 0;
  #isDelayed = false;

  constructor(chain: Chain) {
    this.#chain = chain;
    chain.roundListeners.add(() => this.#readNewTransactions());
  }

  /** While delayed, the back end ignores new transactions. */
  setDelayed(isLagging: boolean): void {
    this.#isDelayed = isLagging;
    // Ending a delay catches up at once instead of waiting for the next round.
    this.#readNewTransactions();
  }

  #readNewTransactions(): void {
    const { all } = this.#chain.history;
    while (!this.#isDelayed && this.#transactionsRead < all.length) {
      // The cursor moves before the work, so an exception in a listener does not make the same
      // transaction be recorded twice.
      const transaction = all[this.#transactionsRead++]!;
      for (const event of eventsOf(transaction)) {
        this.#record(event, transaction);
        this.#notify(event);
      }
    }
  }

  #record(event: ChainEvent, { id: txid, round, timestamp }: ConfirmedTransaction): void {
    const { sender, receiver } = event;
    const transactionFields = { txid, round, timestamp };
    if (event.type === 'message')
      this.rows.messages.push({
        ...transactionFields,
        sender,
        receiver,
        note: event.note,
        version: event.version,
      });
    if (event.type === 'key_registration')
      this.rows.message_keys.push({
        ...transactionFields,
        address: sender,
        messaging_public_key: event.key,
      });
    // Amounts and token ids are bigints, which JSON.stringify rejects, so they are stored as
    // decimal strings: 2500000n becomes '2500000'. Events without such a field get null.
    const row = {
      ...transactionFields,
      id: ++this.#lastEventId,
      event_type: event.type,
      sender,
      receiver,
      amount: 'amount' in event ? String(event.amount) : null,
      contract_id: 'contractId' in event ? event.contractId : null,
      token_id: 'tokenId' in event ? String(event.tokenId) : null,
    };
    this.rows.wallet_events.push(row);
    for (const listener of this.listeners) listener(row);
  }

  #notify(event: ChainEvent): void {
    // A subscription reaches every valid token of its device, so a device with two valid tokens
    // gets the notification twice.
    for (const subscription of this.rows.account_subscriptions)
      for (const notification of notificationsFor(subscription, event, this.#chain))
        for (const { device_id, push_token, is_valid } of this.rows.push_tokens)
          if (is_valid && device_id === subscription.device_id)
            this.push.send(push_token as string, notification);
  }
}
