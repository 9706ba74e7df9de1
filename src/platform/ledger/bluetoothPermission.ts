import { PermissionsAndroid, Platform } from 'react-native';

const {
  BLUETOOTH_SCAN: SCAN,
  BLUETOOTH_CONNECT: CONNECT,
  ACCESS_FINE_LOCATION: LOCATION,
} = PermissionsAndroid.PERMISSIONS;

/** True when the user allows everything that a search needs. Only Android has to be asked like this. */
export async function requestBluetoothPermission(): Promise<boolean> {
  if (Platform.OS !== 'android') return true;
  // Android 12 ignores a request for the fine location alone, and no longer needs it
  const wanted = Platform.Version >= 31 ? [SCAN, CONNECT] : [LOCATION];
  const answers = await PermissionsAndroid.requestMultiple(wanted);
  return wanted.every((permission) => answers[permission] === PermissionsAndroid.RESULTS.GRANTED);
}
