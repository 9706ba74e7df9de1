import { PermissionsAndroid, Platform } from 'react-native';

const {
  BLUETOOTH_SCAN: SCAN,
  BLUETOOTH_CONNECT: CONNECT,
  ACCESS_FINE_LOCATION: LOCATION,
} = PermissionsAndroid.PERMISSIONS;

function permissionsFor(apiLevel: number) {
  if (apiLevel >= 33) return [SCAN, CONNECT];
  return apiLevel >= 31 ? [SCAN, CONNECT, LOCATION] : [LOCATION];
}

/** True when the user allows everything that a search needs. Only Android has to be asked like this. */
export async function requestBluetoothPermission(): Promise<boolean> {
  if (Platform.OS !== 'android') return true;
  const wanted = permissionsFor(Platform.Version);
  const answers = await PermissionsAndroid.requestMultiple(wanted);
  return wanted.every((permission) => answers[permission] === PermissionsAndroid.RESULTS.GRANTED);
}
