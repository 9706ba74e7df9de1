import { appStorage } from '../../platform/appStorage';
import { toJson, withBigInts } from '../../utils/bigintJson';
import { taskQueue } from '../../utils/taskQueue';

/** Entries that come in quick succession are written together. */
const writeInterval = 1_000;
/** Encoding lets the screen have its turn after this many milliseconds. */
const timeSlice = 8;

interface Encoded {
  /** The whole text as last read or written. */
  text: string | null;
  /** The JSON of each of its entries. */
  entries: Map<string, string>;
}

/**
 * Balances that outlive the app, stored as one JSON object under one key.
 *
 * An entry can hold thousands of assets, so an unchanged one is never encoded again, and a changed
 * one is encoded piece by piece.
 */
export class PersistedEntries<Entry extends { balance: { assets: readonly unknown[] } }> {
  private readonly inTurn = taskQueue();
  private readonly unwritten = new Map<string, Entry>();
  private encoded: Encoded = { text: null, entries: new Map() };
  private timer: ReturnType<typeof setTimeout> | undefined;
  private lastWrite = -Infinity;

  constructor(
    private readonly key: string,
    /** As log lines call it. */
    private readonly name: string,
    /** Makes an entry of what is stored, whoever stored it; nothing when it is damaged. */
    private readonly parse: (stored: unknown) => Entry | undefined,
  ) {}

  /** Gives access to the entries as they are now; an unreadable store is an empty one. */
  async load(): Promise<(entryKey: string) => Entry | undefined> {
    const stored = parseEntries(await this.readText());
    return (entryKey) => this.unwritten.get(entryKey) ?? this.parseEntry(stored.get(entryKey));
  }

  /** Returns at once; the entry is written soon. */
  put(entryKey: string, entry: Entry): void {
    this.unwritten.set(entryKey, entry);
    this.timer ??= setTimeout(
      () => {
        this.timer = undefined;
        void this.inTurn(() => this.write());
      },
      Math.max(0, this.lastWrite + writeInterval - performance.now()),
    );
  }

  remove(matches: (entryKey: string) => boolean): Promise<void> {
    this.dropUnwritten(matches);
    return this.inTurn(async () => {
      const { entries } = await this.readEncoded();
      const kept = [...entries].filter(([entryKey]) => !matches(entryKey));
      if (kept.length < entries.size) await this.store(new Map(kept));
    });
  }

  clear(): Promise<void> {
    this.dropUnwritten(() => true);
    return this.inTurn(() => appStorage.removeItem(this.key));
  }

  private dropUnwritten(matches: (entryKey: string) => boolean) {
    for (const entryKey of this.unwritten.keys()) {
      if (matches(entryKey)) this.unwritten.delete(entryKey);
    }
  }

  private async write(): Promise<void> {
    this.lastWrite = performance.now();
    const batch = [...this.unwritten];
    try {
      const entries = new Map((await this.readEncoded()).entries);
      for (const [entryKey, entry] of batch) entries.set(entryKey, await encode(entry));
      await this.store(entries);
    } catch (error) {
      console.error(`Failed to persist ${this.name}:`, error);
    }
    for (const [entryKey, entry] of batch) {
      if (this.unwritten.get(entryKey) === entry) this.unwritten.delete(entryKey);
    }
  }

  private async store(entries: Map<string, string>): Promise<void> {
    const members = Array.from(
      entries,
      ([entryKey, json]) => `${JSON.stringify(entryKey)}:${json}`,
    );
    const text = `{${members.join(',')}}`;
    await appStorage.setItem(this.key, text);
    this.encoded = { text, entries };
  }

  /** Someone else may have removed or replaced the stored text: a reset, a restore. */
  private async readEncoded(): Promise<Encoded> {
    const text = await this.readText();
    if (text !== this.encoded.text) {
      const entries = new Map<string, string>();
      for (const [entryKey, value] of parseEntries(text)) {
        entries.set(entryKey, JSON.stringify(value));
      }
      this.encoded = { text, entries };
    }
    return this.encoded;
  }

  private async readText(): Promise<string | null> {
    try {
      return await appStorage.getItem(this.key);
    } catch (error) {
      console.error(`Failed to load persisted ${this.name}:`, error);
      return null;
    }
  }

  private parseEntry(stored: unknown): Entry | undefined {
    try {
      return stored === undefined ? undefined : this.parse(withBigInts(stored));
    } catch {
      return undefined;
    }
  }
}

function parseEntries(text: string | null): Map<string, unknown> {
  try {
    const value: unknown = JSON.parse(text ?? '{}');
    return new Map(Object.entries(value ?? {}));
  } catch {
    return new Map();
  }
}

async function encode({ balance, ...entry }: { balance: { assets: readonly unknown[] } }) {
  const { assets, ...rest } = balance;
  const rows: string[] = [];
  for (const asset of assets) {
    if (performance.now() > sliceEnd) await letOthersWork();
    rows.push(toJson(asset));
  }
  const balanceJson = `${toJson({ ...rest, assets: [] }).slice(0, -2)}${rows.join(',')}]}`;
  return `${toJson(entry).slice(0, -1)},"balance":${balanceJson}}`;
}

/** One for all entries: many small ones in a row block the screen as well. */
let sliceEnd = 0;

async function letOthersWork(): Promise<void> {
  await new Promise((resolve) => setTimeout(resolve, 0));
  sliceEnd = performance.now() + timeSlice;
}
