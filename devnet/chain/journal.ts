/** An undo log, with which a group of transactions is applied completely or not at all. */
export class Journal {
  readonly #undo: (() => void)[] = [];

  record(undo: () => void): void {
    this.#undo.push(undo);
  }

  mark(): number {
    return this.#undo.length;
  }

  rollback(mark: number): void {
    while (this.#undo.length > mark) this.#undo.pop()!();
  }

  /** Makes all changes so far permanent. */
  commit(): void {
    this.#undo.length = 0;
  }
}

/** A map whose changes can be rolled back. Values must be replaced, never changed in place. */
export class Table<K, V> {
  readonly #map = new Map<K, V>();
  readonly #journal: Journal;

  constructor(journal: Journal) {
    this.#journal = journal;
  }

  get size(): number {
    return this.#map.size;
  }

  get(key: K): V | undefined {
    return this.#map.get(key);
  }

  has(key: K): boolean {
    return this.#map.has(key);
  }

  set(key: K, value: V): void {
    this.#remember(key);
    this.#map.set(key, value);
  }

  delete(key: K): void {
    this.#remember(key);
    this.#map.delete(key);
  }

  keys(): K[] {
    return [...this.#map.keys()];
  }

  values(): V[] {
    return [...this.#map.values()];
  }

  entries(): [K, V][] {
    return [...this.#map.entries()];
  }

  [Symbol.iterator](): IterableIterator<[K, V]> {
    return this.#map.entries();
  }

  #remember(key: K): void {
    const had = this.#map.has(key);
    const before = this.#map.get(key) as V;
    this.#journal.record(() => (had ? this.#map.set(key, before) : this.#map.delete(key)));
  }
}

/** One table per owner, created on first use. */
export class Tables<Owner, K, V> {
  readonly #tables = new Map<Owner, Table<K, V>>();
  readonly #journal: Journal;

  constructor(journal: Journal) {
    this.#journal = journal;
  }

  of(owner: Owner): Table<K, V> {
    let table = this.#tables.get(owner);
    if (!table) this.#tables.set(owner, (table = new Table(this.#journal)));
    return table;
  }

  owners(): Owner[] {
    return [...this.#tables.keys()];
  }
}
