import { performance } from 'node:perf_hooks'; // React Native replaces the global one, without a `timeOrigin`
import { getApplicationAddress } from 'algosdk';
import type { SignedTransaction, Transaction } from 'algosdk';
import type { Network } from '../networks.ts';
import { Access } from './apps.ts';
import { FEE_SINK } from './execute.ts';
import { History } from './History.ts';
import { Ledger } from './Ledger.ts';
import { Pool } from './Pool.ts';
import { checkFee, checkGroup, checkTransaction } from './rules.ts';
import { runGroup } from './runGroup.ts';
import type { Member } from './runGroup.ts';
import { checkSignature } from './signatures.ts';
import type { ConfirmedTransaction, Effects, StateValue } from './types.ts';

/** Not `Date.now`, which tests replace to set the clock of the phone. */
const systemClock = () => Math.floor((performance.timeOrigin + performance.now()) / 1000);

export const SECONDS_PER_ROUND = 3;

/** A blockchain that confirms each accepted group in a round of its own, unless it is congested. */
export class Chain {
  readonly network: Network;
  readonly ledger: Ledger;
  readonly history = new History();
  /** Returns the seconds since the epoch. Replaced while the history is seeded. */
  clock = systemClock;
  /** In base units; more than 0 while the network is busy */
  feePerByte = 0n;
  lastRoundTime = systemClock();
  /** How many rounds the indexer is behind: it doesn't know the transactions in them. */
  indexerLag = 0;
  /** Called after each round */
  readonly roundListeners = new Set<() => void>();
  readonly pool = new Pool();
  #isCongested = false;
  #roundWaiters: (() => void)[] = [];

  constructor(network: Network) {
    this.network = network;
    this.ledger = new Ledger(network.firstRound, network.firstId);
    this.ledger.credit(FEE_SINK, 1_000_000_000n);
    this.ledger.journal.commit();
  }

  get lastRound(): number {
    return this.ledger.round - 1;
  }

  /** The last round that the indexer knows */
  get indexedRound(): number {
    return this.lastRound - this.indexerLag;
  }

  /** Checks and submits a signed group, as a node does. Returns the first transaction's id. */
  submit(group: readonly SignedTransaction[]): string {
    const transactions = group.map(({ txn }) => txn);
    for (const txn of transactions) checkTransaction(txn, this.network, this.ledger.round);
    checkGroup(transactions);
    for (const signed of group) {
      checkSignature(signed);
      checkFee(signed, this.feePerByte);
    }
    const members = group.map((signed) => ({ id: signed.txn.txID(), txn: signed.txn, signed }));
    this.#checkNew(members);
    if (this.#isCongested) this.#addToPool(members);
    else this.#confirm(members);
    return members[0]!.id;
  }

  /** While congested, submitted transactions stay in the pool. All are confirmed when the congestion ends. */
  set isCongested(isCongested: boolean) {
    this.#isCongested = isCongested;
    if (isCongested) return;
    const { groups } = this.pool;
    this.pool.groups = [];
    for (const group of groups) {
      try {
        this.#confirm(group);
      } catch (error) {
        this.pool.reject(group, (error as Error).message);
      }
    }
  }

  /** Like a node, checks that the group works after all others in the pool. */
  #addToPool(members: readonly Member[]): void {
    const groups = [...this.pool.groups, members];
    const refusal = this.ledger.dryRun(() => groups.forEach((group) => this.#run(group, [])));
    if (refusal) throw refusal;
    this.pool.groups = groups;
  }

  #run(group: readonly Member[], effects: Effects[]): void {
    const access = new Access(group.map(({ txn }) => txn));
    runGroup({ ledger: this.ledger, access, timestamp: this.clock() }, group, effects);
  }

  /** Confirms unsigned transactions as one group. For the devnet itself. */
  apply(transactions: readonly Transaction[]): ConfirmedTransaction[] {
    const members = transactions.map((txn) => ({ id: txn.txID(), txn }));
    this.#checkNew(members);
    return this.#confirm(members);
  }

  #confirm(group: readonly Member[]): ConfirmedTransaction[] {
    const { ledger, history } = this;
    const timestamp = this.clock();
    const effects: Effects[] = [];
    ledger.atomically(() => this.#run(group, effects));
    const confirmed = group.map((member, offset) => ({
      ...member,
      effects: effects[offset]!,
      round: ledger.round,
      timestamp,
      offset,
    }));
    for (const transaction of confirmed) {
      history.add(transaction);
      this.pool.recordLease(transaction);
    }
    this.advance();
    return confirmed;
  }

  #checkNew(group: readonly Member[]): void {
    this.pool.checkNew(group, this.ledger.round, (id) => this.history.byId.has(id));
  }

  /** Ends the current round and adds empty ones. */
  advance(rounds = 1): void {
    this.ledger.journal.commit();
    this.ledger.round += rounds;
    this.lastRoundTime = this.clock();
    this.pool.expire(this.ledger.round);
    const waiting = this.#roundWaiters;
    this.#roundWaiters = [];
    for (const resolve of waiting) resolve();
    for (const listener of this.roundListeners) listener();
  }

  /** Resolves when a later round exists, or after the timeout. */
  async waitForRoundAfter(round: number, timeout = 30_000): Promise<void> {
    const end = Date.now() + timeout;
    while (this.lastRound <= round && Date.now() < end)
      await new Promise<void>((resolve) => {
        const timer = setTimeout(resolve, end - Date.now());
        timer.unref();
        this.#roundWaiters.push(() => {
          clearTimeout(timer);
          resolve();
        });
      });
  }

  /** Creates an application with one of the contracts in chain/contracts/, and funds its minimum balance. */
  deploy(options: {
    contract: string;
    creator: string;
    globals?: Record<string, StateValue>;
    id?: number;
  }): number {
    const id = options.id ?? this.ledger.newId();
    const address = getApplicationAddress(id).toString();
    this.ledger.addApp({
      id,
      creator: options.creator,
      address,
      contract: options.contract,
      createdRound: this.ledger.round,
    });
    for (const [key, value] of Object.entries(options.globals ?? {}))
      this.ledger.globals.of(id).set(key, value);
    this.ledger.credit(address, 100_000n);
    this.ledger.journal.commit();
    return id;
  }
}
