import { appStorage, type DataKey } from '@/platform/storage/appStorage';
import { toJson, withBigInts } from '@/utils/json/bigintJson';
import { processInChunks, yieldToEventLoop } from '@/utils/async/processInChunks';
import { taskQueue } from '@/utils/async/taskQueue';
import { parseJson } from '@/utils/json/parseJson';

/** Entries that come in quick succession are written together. */
const writeInterval = 1_000;
/** To copy, parse or store a text of more characters than this is work enough for a turn. */
const longText = 100_000;

interface EntryOf<Row> {
  balance: { assets: readonly Row[] };
}

/** Makes an entry of what is stored, whoever stored it. Both fail on what is damaged. */
export interface EntryReader<Entry extends EntryOf<unknown>> {
  /** Gets the entry without its assets. */
  entry(stored: unknown): Entry;
  asset(stored: unknown): Entry['balance']['assets'][number];
}

/**
 * Balances that outlive the app, stored as one JSON object under one key.
 *
 * An entry can hold thousands of assets, so it is read and encoded piece by piece, and an unchanged one
 * is not encoded again.
 */
export class PersistedEntries<Entry extends EntryOf<unknown>> {
  private readonly runExclusive = taskQueue();
  private readonly unwritten = new Map<string, Entry>();
  private readonly encoded = new WeakMap<Entry, string[]>();
  /** As last read or written. */
  private stored = { text: null as string | null, entries: new Map<string, Entry>() };
  private timer: ReturnType<typeof setTimeout> | undefined;
  private lastWrite = -Infinity;

  constructor(
    private readonly key: DataKey,
    /** As log lines call it. */
    private readonly name: string,
    private readonly reader: EntryReader<Entry>,
  ) {}

  /** Gives access to the entries as they are now; an unreadable store is an empty one. */
  async load(): Promise<(entryKey: string) => Entry | undefined> {
    await this.runExclusive(() => this.read());
    return (entryKey) => this.unwritten.get(entryKey) ?? this.stored.entries.get(entryKey);
  }

  /** Returns at once; the entry is written soon. */
  put(entryKey: string, entry: Entry): void {
    this.unwritten.set(entryKey, entry);
    this.timer ??= setTimeout(
      () => {
        this.timer = undefined;
        void this.runExclusive(() => this.write());
      },
      Math.max(0, this.lastWrite + writeInterval - performance.now()),
    );
  }

  remove(matches: (entryKey: string) => boolean): Promise<void> {
    this.dropUnwritten(matches);
    return this.runExclusive(async () => {
      const entries = await this.read();
      const kept = [...entries].filter(([entryKey]) => !matches(entryKey));
      if (kept.length < entries.size) await this.store(new Map(kept));
    });
  }

  clear(): Promise<void> {
    this.dropUnwritten(() => true);
    return this.runExclusive(async () => {
      await appStorage.removeItem(this.key);
      this.stored = { text: null, entries: new Map() };
    });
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
      await this.store(new Map([...(await this.read()), ...batch]));
    } catch (error) {
      console.error(`Failed to persist ${this.name}:`, error);
    }
    for (const [entryKey, entry] of batch) {
      if (this.unwritten.get(entryKey) === entry) this.unwritten.delete(entryKey);
    }
  }

  private async store(entries: Map<string, Entry>): Promise<void> {
    let pieces: string[] = [];
    for (const [entryKey, entry] of entries) {
      const json = this.encoded.get(entry) ?? (await encode(entry));
      this.encoded.set(entry, json);
      pieces = pieces.concat(`${pieces.length > 0 ? ',' : ''}${JSON.stringify(entryKey)}:`, json);
    }
    const text = ['{'].concat(pieces, '}').join('');
    if (text.length > longText) await yieldToEventLoop();
    await appStorage.setItem(this.key, text);
    this.stored = { text, entries };
  }

  /** Someone else may have removed or replaced the stored text: a reset, a restore. */
  private async read(): Promise<Map<string, Entry>> {
    const text = await this.readText();
    if (text !== this.stored.text) {
      const entries = new Map<string, Entry>();
      for (const [entryKey, value] of await parseEntries(text)) {
        const entry = await decode(value, this.reader);
        if (entry) entries.set(entryKey, entry);
      }
      this.stored = { text, entries };
    }
    return this.stored.entries;
  }

  private async readText(): Promise<string | null> {
    try {
      return await appStorage.getItem(this.key);
    } catch (error) {
      console.error(`Failed to load persisted ${this.name}:`, error);
      return null;
    }
  }
}

async function parseEntries(text: string | null): Promise<[string, unknown][]> {
  if (text === null) return [];
  if (text.length > longText) await yieldToEventLoop();
  const entries = parseJson(text, (stored: object) => Object.entries(stored)) ?? [];
  if (text.length > longText) await yieldToEventLoop();
  return entries;
}

/** An asset that can't be read is left out; an entry that can't be read counts as unknown. */
async function decode<Entry extends EntryOf<unknown>>(
  stored: unknown,
  reader: EntryReader<Entry>,
): Promise<Entry | undefined> {
  const balance = (stored as Partial<EntryOf<unknown>> | null)?.balance;
  if (!Array.isArray(balance?.assets)) return undefined;
  const assets = await processInChunks(balance.assets, (asset) =>
    unlessDamaged(() => reader.asset(withBigInts(asset))),
  );
  balance.assets = [];
  const entry = unlessDamaged(() => reader.entry(withBigInts(stored)));
  if (entry) entry.balance.assets = assets.filter(Boolean);
  return entry;
}

function unlessDamaged<T>(read: () => T): T | undefined {
  try {
    return read();
  } catch {
    return undefined;
  }
}

/** The pieces of an entry's JSON. They are joined only once, with all others: each joining copies the whole. */
async function encode({ balance, ...entry }: EntryOf<unknown>): Promise<string[]> {
  const { assets, ...rest } = balance;
  const start = toJson({ ...entry, balance: { ...rest, assets: [] } }).slice(0, -']}}'.length);
  const rows = await processInChunks(assets, (row, place) => (place > 0 ? ',' : '') + toJson(row));
  return [start, ...rows, ']}}'];
}
