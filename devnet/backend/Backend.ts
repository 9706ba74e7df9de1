import type { Chain } from '../chain/Chain.ts';
import type { ConfirmedTransaction } from '../chain/types.ts';
import { eventsOf } from './events.ts';
import type { ChainEvent } from './events.ts';
import { notificationsFor } from './notifications.ts';
import { PushService } from './PushService.ts';
import type { Row, TableName } from './tables.ts';

/** Public, like the real one: it says which project is meant and opens nothing. */
export const ANON_KEY = 'eyJhbGciOiJub25lIn0.eyJyb2xlIjoiYW5vbiJ9.ZGV2bmV0';

/** The wallet's hosted back end: follows the Zun chain, and tells the devices that have subscribed. */
export class Backend {
  readonly rows: Record<TableName, Row[]> = {
    messages: [],
    message_keys: [],
    wallet_events: [],
    push_tokens: [],
    account_subscriptions: [],
  };
  readonly push = new PushService();
  /** Each hears of every new row of wallet_events */
  readonly listeners = new Set<(row: Row) => void>();
  readonly #chain: Chain;
  #transactionsRead = 0;
  #lastEventId = 0;
  #isLagging = false;

  constructor(chain: Chain) {
    this.#chain = chain;
    chain.followers.add(() => this.#catchUp());
  }

  /** While it lags it answers as if nothing had happened on the chain since. */
  lag(isLagging: boolean): void {
    this.#isLagging = isLagging;
    this.#catchUp();
  }

  #catchUp(): void {
    const { all } = this.#chain.history;
    while (!this.#isLagging && this.#transactionsRead < all.length) {
      const transaction = all[this.#transactionsRead++]!;
      for (const event of eventsOf(transaction)) {
        this.#record(event, transaction);
        this.#notify(event);
      }
    }
  }

  #record(event: ChainEvent, { id: txid, round, timestamp }: ConfirmedTransaction): void {
    const { sender, receiver } = event;
    const place = { txid, round, timestamp };
    if (event.type === 'message')
      this.rows.messages.push({
        ...place,
        sender,
        receiver,
        note: event.note,
        version: event.version,
      });
    if (event.type === 'key_registration')
      this.rows.message_keys.push({ ...place, address: sender, messaging_public_key: event.key });
    const row = {
      ...place,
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
    for (const subscription of this.rows.account_subscriptions)
      for (const notification of notificationsFor(subscription, event, this.#chain))
        for (const { device_id, push_token, is_valid } of this.rows.push_tokens)
          if (is_valid && device_id === subscription.device_id)
            this.push.send(push_token as string, notification);
  }
}
