import { secureStorage, storage } from '@/platform/adapters';
import { appStorage } from '@/platform/storage/appStorage';
import type { KeyValueStore } from '@/platform/types';

export interface Interruption {
  /** "stop": the app ended right after this write. "fail": this one write failed and the app went on. */
  kind: 'stop' | 'fail';
  /** Which write of the operation it was, from 1. */
  write: number;
  /** What the operation threw. Only telling for "fail": a stopped app tells nobody. */
  error: unknown;
}

interface Options {
  /** Forgets what the app holds in memory, as a restart does. */
  restart?: () => void;
}

/**
 * Replaces the app's three stores by ones in memory whose writes can be interrupted. Call it in
 * `beforeEach` or in a test; `jest.restoreAllMocks()` brings the real stores back.
 */
export function crashingStores() {
  const contents = {
    secure: new Map<string, string>(),
    wallet: new Map<string, string>(),
    app: new Map<string, string>(),
  };
  let writes = 0;
  let planned: { kind: Interruption['kind']; write: number } | undefined;
  let stopped = false;
  let isReadable = (_key: string) => true;

  const read = async <T>(keys: readonly string[], answer: () => T): Promise<T> => {
    if (stopped) throw new Error('The app has stopped');
    if (!keys.every((key) => isReadable(key))) throw new Error('The store cannot be read');
    return answer();
  };
  const write = async (change: () => void): Promise<void> => {
    if (stopped) throw new Error('The app has stopped');
    writes += 1;
    const interrupted = planned?.write === writes ? planned.kind : undefined;
    if (interrupted === 'fail') throw new Error('The write failed');
    change();
    if (interrupted === 'stop') {
      stopped = true;
      throw new Error('The app has stopped');
    }
  };

  jest
    .spyOn(secureStorage, 'getItem')
    .mockImplementation((key) => read([key], () => contents.secure.get(key) ?? null));
  jest
    .spyOn(secureStorage, 'setItem')
    .mockImplementation((key, value) => write(() => contents.secure.set(key, value)));
  jest
    .spyOn(secureStorage, 'deleteItem')
    .mockImplementation((key) => write(() => contents.secure.delete(key)));
  replaceStore(storage, contents.wallet);
  replaceStore(appStorage, contents.app);

  function replaceStore(store: KeyValueStore, entries: Map<string, string>) {
    jest
      .spyOn(store, 'multiGet')
      .mockImplementation((keys) =>
        read(keys, () => keys.map((key) => [key, entries.get(key) ?? null])),
      );
    jest.spyOn(store, 'getAllKeys').mockImplementation(() => read([], () => [...entries.keys()]));
    jest
      .spyOn(store, 'multiSet')
      .mockImplementation((added) =>
        write(() => added.forEach(([key, value]) => entries.set(key, value))),
      );
    jest
      .spyOn(store, 'multiRemove')
      .mockImplementation((keys) => write(() => keys.forEach((key) => entries.delete(key))));
  }

  function copyContents() {
    const copies = Object.values(contents).map((entries) => [entries, [...entries]] as const);
    return () => {
      for (const [entries, copy] of copies) {
        entries.clear();
        for (const [key, value] of copy) entries.set(key, value);
      }
    };
  }

  return {
    ...contents,

    /** Makes every read of the matching keys fail, until called again. */
    makeUnreadable(isAffected: (key: string) => boolean) {
      isReadable = (key) => !isAffected(key);
    },

    /**
     * Runs the operation on the present contents again and again: stopped after its first write,
     * after its second and so on, then with its first write failing, its second and so on.
     * `check` looks at what each interruption left, with everything readable and writable again.
     * The contents end as an undisturbed run leaves them.
     */
    async interruptEachWrite(
      operation: () => Promise<unknown>,
      check: (interruption: Interruption) => Promise<void>,
      { restart }: Options = {},
    ): Promise<void> {
      const restore = copyContents();
      for (const kind of ['stop', 'fail'] as const) {
        for (let at = 1; ; at += 1) {
          restore();
          restart?.();
          writes = 0;
          planned = { kind, write: at };
          const error: unknown = await operation().then(
            () => undefined,
            (thrown) => thrown,
          );
          planned = undefined;
          stopped = false;
          if (writes < at) {
            if (error) throw error; // undisturbed, so the operation itself is broken
            if (at === 1) throw new Error('The operation writes nothing');
            break;
          }
          if (kind === 'stop') restart?.();
          try {
            await check({ kind, write: at, error });
          } catch (cause) {
            throw new Error(`After a ${kind} at write ${at}: ${(cause as Error).message}`, {
              cause,
            });
          }
        }
      }
    },
  };
}

export type CrashingStores = ReturnType<typeof crashingStores>;
