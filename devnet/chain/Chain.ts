import { getApplicationAddress } from 'algosdk';
import type { SignedTransaction, Transaction } from 'algosdk';
import type { Network } from '../networks.ts';
import { BoxAccess } from './apps.ts';
import { Refusal } from './errors.ts';
import { execution, FEE_SINK } from './execute.ts';
import { History } from './History.ts';
import { Ledger } from './Ledger.ts';
import { checkGroup, checkTransaction } from './rules.ts';
import { checkAuthority, checkSignature } from './signatures.ts';
import type { ConfirmedTransaction, Effects, StateValue } from './types.ts';

const now = () => Math.floor(Date.now() / 1000);

/** One blockchain: takes transactions, and makes a round of each accepted group at once. */
export class Chain {
  readonly network: Network;
  readonly ledger: Ledger;
  readonly history = new History();
  /** Seconds since the epoch at which the last round was made */
  lastRoundTime = now();
  #nextId: number;
  #waiting: (() => void)[] = [];

  constructor(network: Network) {
    this.network = network;
    this.ledger = new Ledger(network.firstRound);
    this.#nextId = network.firstId;
    this.ledger.credit(FEE_SINK, 1_000_000_000n);
    this.ledger.journal.commit();
  }

  get lastRound(): number {
    return this.ledger.round - 1;
  }

  /** Takes a signed group as a node does; answers the first transaction's id. */
  submit(group: readonly SignedTransaction[]): string {
    const transactions = group.map(({ txn }) => txn);
    const next = this.lastRound + 1;
    for (const txn of transactions) checkTransaction(txn, this.network, next);
    checkGroup(transactions);
    for (const signed of group) checkSignature(signed);
    return this.#confirm(transactions, group);
  }

  /** Applies transactions of the devnet's own making, which need no signature, as one group. */
  apply(transactions: readonly Transaction[], timestamp?: number): ConfirmedTransaction[] {
    const id = this.#confirm(transactions, undefined, timestamp);
    const first = this.history.all.indexOf(this.history.byId.get(id)!);
    return this.history.all.slice(first);
  }

  #confirm(
    transactions: readonly Transaction[],
    signed?: readonly SignedTransaction[],
    timestamp = now(),
  ): string {
    const { ledger, history } = this;
    const nextId = this.#nextId;
    const confirmed = transactions.map((txn) => ({ id: txn.txID(), txn }));
    const known = confirmed.find(({ id }) => history.byId.has(id));
    if (known) throw new Refusal(`transaction already in ledger: ${known.id}`);
    const { round } = ledger;
    try {
      const effects = ledger.atomically(() => {
        const boxes = new BoxAccess(transactions);
        const run = execution({ ledger, boxes, timestamp, newId: () => this.newId() });
        return confirmed.map(({ id, txn }, i) => {
          const effects: Effects = { logs: [], inner: [] };
          try {
            if (signed) checkAuthority(signed[i]!, ledger.authAddress(txn.sender.toString()));
            run.apply(txn, effects);
          } catch (error) {
            if (!(error instanceof Refusal)) throw error;
            throw new Refusal(`transaction ${id}: ${error.message}`, { cause: error });
          }
          return effects;
        });
      });
      confirmed.forEach(({ id, txn }, offset) =>
        history.add({
          id,
          txn,
          signed: signed?.[offset],
          effects: effects[offset]!,
          round,
          timestamp,
          offset,
        }),
      );
    } catch (error) {
      this.#nextId = nextId;
      throw error;
    }
    this.advance(1, timestamp);
    return confirmed[0]!.id;
  }

  newId(): number {
    return this.#nextId++;
  }

  /** Makes rounds without transactions, and wakes whoever waits for one. */
  advance(rounds = 1, timestamp = now()): void {
    this.ledger.journal.commit();
    this.ledger.round += rounds;
    this.lastRoundTime = timestamp;
    const waiting = this.#waiting;
    this.#waiting = [];
    for (const wake of waiting) wake();
  }

  /** Settles when a round after the given one exists, or when the time is over. */
  async roundAfter(round: number, patience = 30_000): Promise<void> {
    const end = Date.now() + patience;
    while (this.lastRound <= round && Date.now() < end)
      await new Promise<void>((resolve) => {
        const timer = setTimeout(resolve, end - Date.now());
        timer.unref();
        this.#waiting.push(() => {
          clearTimeout(timer);
          resolve();
        });
      });
  }

  /** Puts one of the devnet's own contracts on the chain, its account funded for its own existence. */
  deploy(options: {
    contract: string;
    creator: string;
    globals?: Record<string, StateValue>;
    id?: number;
  }): number {
    const id = options.id ?? this.newId();
    const address = getApplicationAddress(id).toString();
    this.ledger.addApp({
      id,
      creator: options.creator,
      address,
      contract: options.contract,
      createdRound: this.lastRound,
    });
    for (const [key, value] of Object.entries(options.globals ?? {}))
      this.ledger.globals.of(id).set(key, value);
    this.ledger.credit(address, 100_000n);
    this.ledger.journal.commit();
    return id;
  }
}
