import { removeSettings, saveSettings } from '@/platform/storage/setting';
import { valueAt } from '@/services/backup/format/payload';
import { lockSettings, settings } from '@/services/preferences/settings';

const carried = { ...settings, ...lockSettings };

/** What a backup brings beside the accounts, as far as it makes sense. */
export type SettingValues = {
  [Name in keyof typeof carried]?: ReturnType<(typeof carried)[Name]['check']>;
};

export function readSettings(payload: unknown): SettingValues {
  const values = Object.entries(carried).map(([name, { backupPath, check }]) => [
    name,
    backupPath && check(valueAt(payload, backupPath)),
  ]);
  return Object.fromEntries(values) as SettingValues;
}

/** What the backup lacks is removed, so that its default holds. */
export async function replaceSettings(values: SettingValues): Promise<void> {
  const names = Object.keys(settings) as (keyof typeof settings)[];
  const replaced = names.filter((name) => settings[name].backupPath);
  const found = replaced.filter((name) => values[name] !== undefined);
  await saveSettings(found.map((name) => [settings[name], values[name]]));
  const missing = replaced.filter((name) => values[name] === undefined);
  await removeSettings(missing.map((name) => settings[name]));
}

export async function replaceGuards({ pinTimeout, biometricEnabled }: SettingValues) {
  await lockSettings.pinTimeout.save(pinTimeout ?? lockSettings.pinTimeout.backupDefault);
  await lockSettings.biometricEnabled.save(
    biometricEnabled ?? lockSettings.biometricEnabled.backupDefault,
  );
}
