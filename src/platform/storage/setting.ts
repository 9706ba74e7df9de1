import type { KeyValueStore } from '@/platform/types';
import { numberOf, oneOf } from '@/utils/json/members';
import { parseJson } from '@/utils/json/parseJson';
import { appStorage } from './appStorage';

interface Form<T> {
  /** Of a stored text; undefined when it makes no sense. */
  read(text: string): T | undefined;
  write(value: T): string;
  /** Of a value that a backup brings. */
  check(value: unknown): T | undefined;
}

interface Fate {
  /** Where a backup has it. Without a place there it stays on this phone, also when a backup is restored. */
  inBackup?: string;
  /** What a backup has when nothing is stored. */
  otherwise?: unknown;
  /** A reset deletes it too: it is no choice of the user. */
  goesWithWallet?: boolean;
}

export interface Setting<T> extends Form<T>, Fate {
  key: string;
  /** Undefined when nothing usable is stored. Rejects when the store can't be read. */
  load(): Promise<T | undefined>;
  save(value: T): Promise<void>;
  remove(): Promise<void>;
}

const store: KeyValueStore = appStorage;

/** Belongs in the list of `services/preferences/settings`, from which backup, restore and reset work. */
export function setting<T>(key: string, form: Form<T>, fate: Fate = {}): Setting<T> {
  async function load(): Promise<T | undefined> {
    const text = await store.getItem(key);
    const value = text ? form.read(text) : undefined;
    if (text && value === undefined) console.error(`The stored ${key} is damaged`);
    return value;
  }
  return {
    key,
    ...form,
    ...fate,
    load,
    save: (value) => store.setItem(key, form.write(value)),
    remove: () => store.removeItem(key),
  };
}

export function choice<T extends string>(...choices: readonly T[]): Form<T> {
  const check = (value: unknown) => oneOf(value, choices);
  return { read: check, write: String, check };
}

export function number(least = 0, most = Infinity): Form<number> {
  const check = (value: unknown) => numberOf(value, least, most);
  return { read: (text) => check(Number.parseFloat(text)), write: String, check };
}

export const flag: Form<boolean> = {
  read: (text) => text === 'true',
  write: String,
  check: (value) => oneOf(value, [true, false]),
};

/** Its own text is taken as it was written. */
export const record = <T>(
  check: (value: unknown) => T | undefined,
  read?: (stored: never) => T,
  write: (value: T) => unknown = (value) => value,
): Form<T> => ({
  read: (text) => parseJson(text, read),
  write: (value) => JSON.stringify(write(value)),
  check,
});

/** All of them or, when it fails, none; so too below. */
export const saveTogether = (
  values: readonly (readonly [{ key: string; write(value: never): string }, unknown])[],
): Promise<void> =>
  store.multiSet(values.map(([setting, value]) => [setting.key, setting.write(value as never)]));

export const removeStored = (settings: readonly { key: string }[]): Promise<void> =>
  store.multiRemove(settings.map(({ key }) => key));
