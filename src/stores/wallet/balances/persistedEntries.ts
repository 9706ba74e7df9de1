import { generalStorage, type DataKey } from '@/platform/storage/generalStorage';
import { toAsciiJson } from '@/utils/json/asciiJson';
import { toJson, withBigInts } from '@/utils/json/bigintJson';
import { processInChunks, yieldToEventLoop } from '@/utils/async/processInChunks';
import { taskQueue } from '@/utils/async/taskQueue';
import { parseJson } from '@/utils/json/parseJson';

/** In ms. Entries that arrive within this time are written together. */
const WRITE_INTERVAL = 1_000;
/** In characters. Copying, parsing or storing a longer text blocks a phone's JavaScript thread noticeably. */
const LONG_TEXT = 100_000;

interface EntryOf<Row> {
  balance: { assets: readonly Row[] };
}

/** Validates stored entries, also those of earlier versions. Both functions throw if the value is damaged. */
export interface EntryReader<Entry extends EntryOf<unknown>> {
  /** Called with an empty list of assets. */
  entry(stored: unknown): Entry;
  asset(stored: unknown): Entry['balance']['assets'][number];
}

/**
 * A persistent cache of balances, stored as one JSON object under one key. An entry can have thousands of assets, so it
 * is decoded and encoded in chunks, and is not encoded again if it has not changed.
 */
export class PersistedEntries<Entry extends EntryOf<unknown>> {
  private readonly runExclusive = taskQueue();
  private readonly pending = new Map<string, Entry>();
  private readonly encoded = new WeakMap<Entry, string[]>();
  /** As last read or written. */
  private stored = { text: null as string | null, entries: new Map<string, Entry>() };
  private timer: ReturnType<typeof setTimeout> | undefined;
  private lastWrite = -Infinity;

  constructor(
    private readonly key: DataKey,
    /** For log messages. */
    private readonly name: string,
    private readonly reader: EntryReader<Entry>,
  ) {}

  /** Returns a function that looks up entries. If the storage can't be read, there are none. */
  async load(): Promise<(entryKey: string) => Entry | undefined> {
    await this.runExclusive(() => this.read());
    return (entryKey) => this.pending.get(entryKey) ?? this.stored.entries.get(entryKey);
  }

  /** The entry is written later, in the background. */
  put(entryKey: string, entry: Entry): void {
    this.pending.set(entryKey, entry);
    this.timer ??= setTimeout(
      () => {
        this.timer = undefined;
        void this.runExclusive(() => this.write());
      },
      Math.max(0, this.lastWrite + WRITE_INTERVAL - performance.now()),
    );
  }

  remove(matches: (entryKey: string) => boolean): Promise<void> {
    this.dropPending(matches);
    return this.runExclusive(async () => {
      const entries = await this.read();
      const kept = [...entries].filter(([entryKey]) => !matches(entryKey));
      if (kept.length < entries.size) await this.store(new Map(kept));
    });
  }

  clear(): Promise<void> {
    this.dropPending(() => true);
    return this.runExclusive(async () => {
      await generalStorage.removeItem(this.key);
      this.stored = { text: null, entries: new Map() };
    });
  }

  private dropPending(matches: (entryKey: string) => boolean) {
    for (const entryKey of this.pending.keys()) {
      if (matches(entryKey)) this.pending.delete(entryKey);
    }
  }

  private async write(): Promise<void> {
    this.lastWrite = performance.now();
    const batch = [...this.pending];
    try {
      await this.store(new Map([...(await this.read()), ...batch]));
    } catch (error) {
      console.error(`Failed to persist ${this.name}:`, error);
    }
    for (const [entryKey, entry] of batch) {
      if (this.pending.get(entryKey) === entry) this.pending.delete(entryKey);
    }
  }

  private async store(entries: Map<string, Entry>): Promise<void> {
    let parts: string[] = [];
    for (const [entryKey, entry] of entries) {
      const json = this.encoded.get(entry) ?? (await encode(entry));
      this.encoded.set(entry, json);
      parts = parts.concat(`${parts.length > 0 ? ',' : ''}${JSON.stringify(entryKey)}:`, json);
    }
    const text = ['{'].concat(parts, '}').join('');
    if (text.length > LONG_TEXT) await yieldToEventLoop();
    await generalStorage.setItem(this.key, text);
    this.stored = { text, entries };
  }

  /** Always reads the storage, as a reset or a restored backup may have changed it. */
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
      return await generalStorage.getItem(this.key);
    } catch (error) {
      console.error(`Failed to load persisted ${this.name}:`, error);
      return null;
    }
  }
}

async function parseEntries(text: string | null): Promise<[string, unknown][]> {
  if (text === null) return [];
  if (text.length > LONG_TEXT) await yieldToEventLoop();
  const entries = parseJson(text, (stored: object) => Object.entries(stored)) ?? [];
  if (text.length > LONG_TEXT) await yieldToEventLoop();
  return entries;
}

/** Skips damaged assets. Returns undefined if the entry itself is damaged. */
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

/** Returns an entry's JSON in parts, which are joined only once with those of all entries, as joining copies them. */
async function encode({ balance, ...entry }: EntryOf<unknown>): Promise<string[]> {
  const { assets, ...rest } = balance;
  const toText = (value: unknown) => toAsciiJson(toJson(value));
  const start = toText({ ...entry, balance: { ...rest, assets: [] } }).slice(0, -']}}'.length);
  const rows = await processInChunks(assets, (row, place) => (place > 0 ? ',' : '') + toText(row));
  return [start, ...rows, ']}}'];
}
