/*
 * Reads and replaces settings by means of their own definitions, where backupPath says where a
 * value lies in the backup and check validates it. The values from readSettings are the input of
 * both replace functions, which treat a missing value differently: ordinary settings are removed,
 * lock settings are saved with their backupDefault.
 */
import { removeSettings, saveSettings } from '@/platform/storage/setting';
import { valueAt } from '@/services/backup/format/payload';
import { lockSettings, settings } from '@/services/preferences/settings';

/**
 * Merged for reading alone; writing keeps the two groups apart.
 */
const backupSettings = { ...settings, ...lockSettings };

/** The valid settings and other data of a backup, besides the accounts. */
export type SettingValues = {
  [Name in keyof typeof backupSettings]?: ReturnType<(typeof backupSettings)[Name]['check']>;
};

/**
 * A setting without a backupPath takes nothing from the payload, as its check isn't called.
 */
export function readSettings(payload: unknown): SettingValues {
  const values = Object.entries(backupSettings).map(([name, { backupPath, check }]) => [
    name,
    backupPath && check(valueAt(payload, backupPath)),
  ]);
  return Object.fromEntries(values) as SettingValues;
}

/** Settings that aren't in the backup are removed, so that they have their default values. */
export async function replaceSettings(values: SettingValues): Promise<void> {
  // Names without a backupPath are left out of both lists below, so a restore leaves those
  // settings untouched. The found values are saved first; if that rejects, nothing is removed.
  const names = Object.keys(settings) as (keyof typeof settings)[];
  const replaced = names.filter((name) => settings[name].backupPath);
  const found = replaced.filter((name) => values[name] !== undefined);
  await saveSettings(found.map((name) => [settings[name], values[name]]));
  const missing = replaced.filter((name) => values[name] === undefined);
  await removeSettings(missing.map((name) => settings[name]));
}

/**
 * The fallback replaces a missing value but keeps an explicit false for biometrics.
 */
export async function replaceLockSettings({ pinTimeout, biometricEnabled }: SettingValues) {
  await lockSettings.pinTimeout.save(pinTimeout ?? lockSettings.pinTimeout.backupDefault);
  await lockSettings.biometricEnabled.save(
    biometricEnabled ?? lockSettings.biometricEnabled.backupDefault,
  );
}
