import * as Application from 'expo-application';
import Constants from 'expo-constants';
import * as Updates from 'expo-updates';

export const appVersion: string = Constants.expoConfig?.version ?? '1.0.0';

export type UpdateInfo =
  { type: 'ota'; id: string; date?: string } | { type: 'native'; buildNumber?: string };

/** Which code runs: that of the installed app, or of an update that came later. */
export function getUpdateInfo(): UpdateInfo {
  const { updateId, isEmbeddedLaunch, createdAt } = Updates;
  if (updateId && !isEmbeddedLaunch) {
    return { type: 'ota', id: updateId.slice(0, 8), date: createdAt?.toLocaleDateString() };
  }
  return { type: 'native', buildNumber: Application.nativeBuildVersion ?? undefined };
}
