import { Linking } from 'react-native';

/** Opens the phone's settings of this app, where its permissions are. Undefined in a browser, which has none. */
export const openAppSettings: (() => Promise<void>) | undefined = () => Linking.openSettings();
