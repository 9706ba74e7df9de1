import type { KeyValueStore } from '@/platform/types';
import { asNumber, oneOf } from '@/utils/json/untrustedJson';
import { parseJson } from '@/utils/json/parseJson';
import { generalStorage } from './generalStorage';

interface SettingFormat<T> {
  /** Parses the stored text. Undefined when it is invalid. */
  read(text: string): T | undefined;
  write(value: T): string;
  /** Validates a value from a backup. Undefined when it is invalid. */
  check(value: unknown): T | undefined;
}

interface SettingPolicy {
  /**
   * The value's path in a backup. Without one, backups don't contain the setting and a restore doesn't change it. With one,
   * the restore of an older backup that lacks the value resets the setting.
   */
  backupPath?: string;
  /** The value in a backup when nothing is stored. */
  backupDefault?: unknown;
  /** Whether a reset of the wallet deletes it. User preferences stay. */
  deletedOnReset?: boolean;
}

export interface Setting<T> extends SettingFormat<T>, SettingPolicy {
  key: string;
  /** Undefined when nothing valid is stored. Rejects when the store can't be read. */
  load(): Promise<T | undefined>;
  save(value: T): Promise<void>;
  remove(): Promise<void>;
}

const store: KeyValueStore = generalStorage;

/** Add every setting to the list in `services/preferences/settings`, which backup, restore and reset use. */
export function setting<T>(
  key: string,
  format: SettingFormat<T>,
  policy: SettingPolicy = {},
): Setting<T> {
  async function load(): Promise<T | undefined> {
    const text = await store.getItem(key);
    const value = text ? format.read(text) : undefined;
    if (text && value === undefined) console.error(`The stored ${key} is damaged`);
    return value;
  }
  return {
    key,
    ...format,
    ...policy,
    load,
    save: (value) => store.setItem(key, format.write(value)),
    remove: () => store.removeItem(key),
  };
}

export function choice<T extends string>(...choices: readonly T[]): SettingFormat<T> {
  const check = (value: unknown) => oneOf(value, choices);
  return { read: check, write: String, check };
}

export function number(min = 0, max = Infinity): SettingFormat<number> {
  const check = (value: unknown) => asNumber(value, min, max);
  return { read: (text) => check(Number.parseFloat(text)), write: String, check };
}

export const flag: SettingFormat<boolean> = {
  read: (text) => text === 'true',
  write: String,
  check: (value) => oneOf(value, [true, false]),
};

/** Stored as JSON. `check` validates only values from backups; our own stored text is trusted. */
export const record = <T>(
  check: (value: unknown) => T | undefined,
  read?: (stored: never) => T,
  write: (value: T) => unknown = (value) => value,
): SettingFormat<T> => ({
  read: (text) => parseJson(text, read),
  write: (value) => JSON.stringify(write(value)),
  check,
});

/** Saves all values or, when it fails, none. */
export const saveSettings = (
  values: readonly (readonly [{ key: string; write(value: never): string }, unknown])[],
): Promise<void> =>
  store.multiSet(values.map(([setting, value]) => [setting.key, setting.write(value as never)]));

export const removeSettings = (settings: readonly { key: string }[]): Promise<void> =>
  store.multiRemove(settings.map(({ key }) => key));
