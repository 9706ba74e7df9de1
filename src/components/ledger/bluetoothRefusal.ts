import { Platform } from 'react-native';

import { offerAppSettings } from '@/platform/dialogs/offerAppSettings';
import { BluetoothRefusedError } from '@/services/model/errors';
import { findCause } from '@/utils/errors/errorCauses';

/** Nobody would look for Bluetooth under these names. */
export const androidPermissionHint = () =>
  Platform.OS === 'android'
    ? `Android calls this permission “${Number(Platform.Version) >= 31 ? 'Nearby devices' : 'Location'}”.`
    : undefined;

/** Returns undefined if the error has another reason. */
export function explainBluetoothRefusal(error: unknown): string | undefined {
  const refusal = findCause(error, BluetoothRefusedError);
  return refusal && [`${refusal.message}.`, androidPermissionHint()].join(' ').trim();
}

/** Shows a dialog with a way to the phone's settings. Returns whether that was the reason of the error. */
export function handleBluetoothRefusal(error: unknown): boolean {
  const text = explainBluetoothRefusal(error);
  if (text) void offerAppSettings('Bluetooth Permission Required', text);
  return text !== undefined;
}
