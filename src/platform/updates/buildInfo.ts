import * as Application from 'expo-application';
import Constants from 'expo-constants';

import { updateService } from './updateService';

export const appVersion: string = Constants.expoConfig?.version ?? '1.0.0';

export type UpdateInfo =
  { type: 'ota'; id: string; date?: string } | { type: 'native'; buildNumber?: string };

/** Whether the app runs its built-in code or an update over the air (`ota`). */
export function getUpdateInfo(): UpdateInfo {
  const update = updateService.running();
  if (update) {
    return { type: 'ota', id: update.id.slice(0, 8), date: update.createdAt?.toLocaleDateString() };
  }
  return { type: 'native', buildNumber: Application.nativeBuildVersion ?? undefined };
}
