/*
 * Holds balances, holdings, applications and boxes in tables that share one journal, so
 * `atomically` and `dryRun` can undo a mix of changes by returning to a mark. Changes to accounts
 * also note the address, and `checkMinBalances` works through the noted ones afterwards. An
 * account may therefore fall below its minimum in between, as long as it is covered when the check
 * runs. `round` is a plain field that a rollback doesn't restore.
 */
import { coinText, Refusal } from './errors.ts';
import { Journal, Table, Tables } from './journal.ts';
import type { Account, App, Asset, Holding, LocalState, StateValue } from './types.ts';

const MIN_BALANCE_PER_SLOT = 100_000n;
const MIN_BALANCE_PER_BOX = 2_500n;
const MIN_BALANCE_PER_BOX_BYTE = 400n;

/** The state of one chain. Changes can be rolled back until they are committed. */
export class Ledger {
  readonly journal = new Journal();
  readonly accounts = new Table<string, Account>(this.journal);
  readonly holdings = new Tables<string, number, Holding>(this.journal);
  readonly optIns = new Tables<string, number, LocalState>(this.journal);
  readonly createdAssets = new Tables<string, number, true>(this.journal);
  readonly createdApps = new Tables<string, number, true>(this.journal);
  readonly assets = new Table<number, Asset>(this.journal);
  readonly apps = new Table<number, App>(this.journal);
  readonly globals = new Tables<number, string, StateValue>(this.journal);
  /** By application and by the box name as Latin-1 text */
  readonly boxes = new Tables<number, string, Uint8Array>(this.journal);
  /**
   * The total size of each application's boxes, names included, by the application's address. It
   * is in the journal too, so it stays in step with `boxes` after a rollback.
   */
  readonly #boxBytes = new Table<string, number>(this.journal);
  readonly #appsByAddress = new Table<string, App>(this.journal);
  /**
   * Not part of the journal, so `#rollBack` has to clear it itself.
   */
  readonly #changedAccounts = new Set<string>();
  /** The next round to be confirmed */
  round: number;
  #nextId: number;

  constructor(round: number, firstId: number) {
    this.round = round;
    this.#nextId = firstId;
  }

  /** Returns the id for a new asset or application */
  newId(): number {
    const id = this.#nextId;
    // The counter is a plain field, so its undo step is recorded by hand. Without it, a refused
    // group would use up ids.
    this.journal.record(() => (this.#nextId = id));
    this.#nextId = id + 1;
    return id;
  }

  balance(address: string): bigint {
    return this.accounts.get(address)?.balance ?? 0n;
  }

  authAddress(address: string): string {
    return this.accounts.get(address)?.authAddress ?? address;
  }

  /**
   * Creates the account if it is new. An empty `change` is useful too: it marks the account for
   * the next minimum balance check, as after an opt-in.
   */
  changeAccount(address: string, change: Partial<Account>): void {
    const account = this.accounts.get(address) ?? { balance: 0n, createdRound: this.round };
    this.#changedAccounts.add(address);
    this.accounts.set(address, { ...account, ...change });
  }

  /**
   * An amount of 0 neither creates the account nor marks it as changed.
   */
  credit(address: string, amount: bigint): void {
    if (amount > 0n) this.changeAccount(address, { balance: this.balance(address) + amount });
  }

  /**
   * Spending the whole balance is allowed here; whether the account may be left with 0 is decided
   * in `checkMinBalances`.
   */
  debit(address: string, amount: bigint): void {
    const balance = this.balance(address);
    if (balance < amount)
      throw new Refusal(
        `overspend (account ${address}, data {AccountBaseData:{Status:Offline MicroAlgos:${coinText(balance)} RewardsBase:0}}, tried to spend ${coinText(amount)})`,
      );
    if (amount > 0n) this.changeAccount(address, { balance: balance - amount });
  }

  setHolding(address: string, assetId: number, holding: Holding | undefined): void {
    this.#changedAccounts.add(address);
    if (holding) this.holdings.of(address).set(assetId, holding);
    else this.holdings.of(address).delete(assetId);
  }

  setBox(app: App, name: string, value: Uint8Array | undefined): void {
    const boxes = this.boxes.of(app.id);
    const before = boxes.get(name);
    // The name counts as well, with one byte per Latin-1 character. A 4-byte name with 32 bytes of
    // value adds 36; a new value of 40 bytes adds 8 more, and deleting the box then gives -44.
    const grown =
      (value ? name.length + value.length : 0) - (before ? name.length + before.length : 0);
    // The application's own account must cover its boxes, not the account that called it.
    this.#changedAccounts.add(app.address);
    this.#boxBytes.set(app.address, (this.#boxBytes.get(app.address) ?? 0) + grown);
    if (value) boxes.set(name, value);
    else boxes.delete(name);
  }

  /**
   * One slot for the account itself plus one for each holding, opt-in and created application. An
   * application account with one holding and one box of 36 bytes needs 200,000 + 2,500 + 14,400 =
   * 216,900.
   */
  minBalance(address: string): bigint {
    const slots =
      this.holdings.of(address).size +
      this.optIns.of(address).size +
      this.createdApps.of(address).size;
    const boxBytes = this.#boxBytes.get(address);
    // Bytes are recorded under application addresses alone, so `appOf` finds the application
    // whenever the total isn't 0.
    const boxes = boxBytes ? BigInt(this.boxes.of(this.appOf(address)!.id).size) : 0n;
    return (
      MIN_BALANCE_PER_SLOT * BigInt(1 + slots) +
      boxes * MIN_BALANCE_PER_BOX +
      BigInt(boxBytes ?? 0) * MIN_BALANCE_PER_BOX_BYTE
    );
  }

  boxBytes(address: string): number {
    return this.#boxBytes.get(address) ?? 0;
  }

  appOf(address: string): App | undefined {
    return this.#appsByAddress.get(address);
  }

  /**
   * Keeps the lookups by id, address and creator in step. It doesn't mark the creator as changed;
   * `createApplication` does that itself.
   */
  addApp(app: App): void {
    this.apps.set(app.id, app);
    this.#appsByAddress.set(app.address, app);
    this.createdApps.of(app.creator).set(app.id, true);
  }

  /** Checks the minimum balance of every account that changed since the last call. */
  checkMinBalances(): void {
    // Copied and cleared first, so that the set is empty again even if an account is refused.
    const touched = [...this.#changedAccounts];
    this.#changedAccounts.clear();
    for (const address of touched) {
      const balance = this.balance(address);
      const minimum = this.minBalance(address);
      const { authAddress, participation } = this.accounts.get(address) ?? {};
      // A closed account may stay at 0, though the minimum is never below 100,000. With a holding
      // left, its minimum is 200,000 and it is refused.
      const isEmpty =
        balance === 0n && minimum === MIN_BALANCE_PER_SLOT && !authAddress && !participation;
      if (balance >= minimum || isEmpty) continue;
      throw new Refusal(
        `account ${address} balance ${balance} below min ${minimum} (${this.holdings.of(address).size} assets)`,
      );
    }
  }

  /** Rolls back all changes of `work` if it throws. */
  atomically(work: () => void): void {
    const mark = this.journal.mark();
    try {
      work();
    } catch (error) {
      this.#rollBack(mark);
      throw error;
    }
  }

  /** Runs `work` and always rolls back its changes. Returns the refusal, if there was one. */
  dryRun(work: () => void): Refusal | undefined {
    const mark = this.journal.mark();
    try {
      work();
      return undefined;
    } catch (error) {
      // A refusal is the expected answer of a dry run. Other errors are thrown on, and `finally`
      // undoes the changes in each case.
      if (error instanceof Refusal) return error;
      throw error;
    } finally {
      this.#rollBack(mark);
    }
  }

  /**
   * The noted addresses go as well, or the next check would look at accounts whose changes no
   * longer exist.
   */
  #rollBack(mark: number): void {
    this.journal.rollback(mark);
    this.#changedAccounts.clear();
  }
}
