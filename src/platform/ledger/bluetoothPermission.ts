import { PermissionsAndroid, Platform } from 'react-native';

const {
  BLUETOOTH_SCAN: SCAN,
  BLUETOOTH_CONNECT: CONNECT,
  ACCESS_FINE_LOCATION: LOCATION,
} = PermissionsAndroid.PERMISSIONS;

// Android 12 ignores a request for the fine location alone, and no longer needs it
const wantedPermissions = () => (Number(Platform.Version) >= 31 ? [SCAN, CONNECT] : [LOCATION]);

/** Whether a search needs no question any more. */
export async function hasBluetoothPermission(): Promise<boolean> {
  if (Platform.OS !== 'android') return true;
  const answers = await Promise.all(wantedPermissions().map((p) => PermissionsAndroid.check(p)));
  return answers.every(Boolean);
}

/** True when the user allows everything that a search needs. Only Android has to be asked like this. */
export async function requestBluetoothPermission(): Promise<boolean> {
  if (Platform.OS !== 'android') return true;
  const wanted = wantedPermissions();
  const answers = await PermissionsAndroid.requestMultiple(wanted);
  return wanted.every((permission) => answers[permission] === PermissionsAndroid.RESULTS.GRANTED);
}
