import { secureStorage, storage } from '@/platform/adapters';
import { generalStorage } from '@/platform/storage/generalStorage';
import type { KeyValueStore } from '@/platform/types';

export interface Interruption {
  /** "stop": the app was killed right after this write. "fail": only this write failed, and the app kept running. */
  kind: 'stop' | 'fail';
  /** The number of the write, from 1. */
  write: number;
  /** The error of the operation. Only relevant for "fail". */
  error: unknown;
}

interface Options {
  /** Clears the app's memory, like a restart. */
  restart?: () => void;
}

/**
 * Replaces the app's three stores by ones in memory, whose writes can be made to fail. Call it in `beforeEach` or in a
 * test. `jest.restoreAllMocks()` restores the real stores.
 */
export function crashingStores() {
  const contents = {
    secure: new Map<string, string>(),
    wallet: new Map<string, string>(),
    app: new Map<string, string>(),
  };
  let writes = 0;
  let interruption: { kind: Interruption['kind']; write: number } | undefined;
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
    const interrupted = interruption?.write === writes ? interruption.kind : undefined;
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
  replaceStore(generalStorage, contents.app);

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

  /** Runs the operation, of which one write may be interrupted. Returns its error. */
  async function interrupt(
    operation: () => Promise<unknown>,
    planned?: typeof interruption,
  ): Promise<unknown> {
    writes = 0;
    interruption = planned;
    const error: unknown = await operation().then(
      () => undefined,
      (thrown) => thrown,
    );
    interruption = undefined;
    stopped = false;
    return error;
  }

  return {
    ...contents,
    interrupt,

    /** Makes every read of the matching keys fail, until called again. */
    makeUnreadable(isAffected: (key: string) => boolean) {
      isReadable = (key) => !isAffected(key);
    },

    /**
     * Repeats the operation from the current contents, once for each of its writes: first the app is killed after that
     * write, then the write fails. `check` is called after each interruption, when the stores work again. At the end
     * the contents are those of a successful run.
     */
    async interruptEachWrite(
      operation: () => Promise<unknown>,
      check: (interruption: Interruption) => Promise<void>,
      { restart }: Options = {},
    ): Promise<void> {
      const restore = copyContents();
      for (const kind of ['stop', 'fail'] as const) {
        for (let writeNumber = 1; ; writeNumber += 1) {
          restore();
          restart?.();
          const error = await interrupt(operation, { kind, write: writeNumber });
          if (writes < writeNumber) {
            if (error) throw error; // failed without an interruption
            if (writeNumber === 1) throw new Error('The operation writes nothing');
            break;
          }
          if (kind === 'stop') restart?.();
          try {
            await check({ kind, write: writeNumber, error });
          } catch (cause) {
            throw new Error(
              `After a ${kind} at write ${writeNumber}: ${(cause as Error).message}`,
              {
                cause,
              },
            );
          }
        }
      }
    },
  };
}

export type CrashingStores = ReturnType<typeof crashingStores>;
