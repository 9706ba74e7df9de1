import { PermissionsAndroid, Platform } from 'react-native';

const {
  BLUETOOTH_SCAN: SCAN,
  BLUETOOTH_CONNECT: CONNECT,
  ACCESS_FINE_LOCATION: LOCATION,
} = PermissionsAndroid.PERMISSIONS;

// Android 12 and later need no location for Bluetooth, and ignore a request for the fine location alone
const wantedPermissions = () => (Number(Platform.Version) >= 31 ? [SCAN, CONNECT] : [LOCATION]);

/** Whether a scan can start without a permission prompt. */
export async function hasBluetoothPermission(): Promise<boolean> {
  if (Platform.OS !== 'android') return true;
  const answers = await Promise.all(wantedPermissions().map((p) => PermissionsAndroid.check(p)));
  return answers.every(Boolean);
}

/** Asks for the permissions that a scan needs. iPhones ask by themselves. */
export async function requestBluetoothPermission(): Promise<boolean> {
  if (Platform.OS !== 'android') return true;
  const wanted = wantedPermissions();
  const answers = await PermissionsAndroid.requestMultiple(wanted);
  return wanted.every((permission) => answers[permission] === PermissionsAndroid.RESULTS.GRANTED);
}
