// Replaces the phones' native modules, for tests that use the app's own platform files.
/* eslint-disable @typescript-eslint/no-require-imports -- a mock's factory can't use imports */
import { configure } from '@testing-library/react-native';
import '@react-native/js-polyfills/error-guard';
import 'react-native-gesture-handler/jestSetup';
import './nativeFetch';

configure({ asyncUtilTimeout: 60_000 }); // screens are compiled when they are first opened

jest.mock('react-native-worklets', () => require('react-native-worklets/src/mock'));
jest.mock('react-native-keyboard-controller', () =>
  require('react-native-keyboard-controller/jest'),
);
jest.mock(
  'react-native-safe-area-context',
  () => require('react-native-safe-area-context/jest/mock').default,
);
jest.mock('react-native-webview', () => ({ WebView: 'WebView' }));
jest.mock('react-native-quick-crypto', () => require('node:crypto'));
jest.mock('react-native-get-random-values', () => ({}));
jest.mock('@react-native-community/netinfo', () =>
  require('@react-native-community/netinfo/jest/netinfo-mock'),
);
jest.mock('react-native-ble-plx', () => ({ BleManager: class {} }));

jest.mock('expo-local-authentication', () => ({
  ...jest.requireActual('expo-local-authentication'),
  hasHardwareAsync: async () => false,
  isEnrolledAsync: async () => false,
}));

jest.mock('expo-screen-capture/build/ExpoScreenCapture', () => {
  const phone = { isCaptured: true, switcherBlur: 0 };
  const iosOnly = {
    enableAppSwitcherProtection: async (blur: number) => void (phone.switcherBlur = blur),
    disableAppSwitcherProtection: async () => void (phone.switcherBlur = 0),
  };
  const native = {
    preventScreenCapture: async () => void (phone.isCaptured = false),
    allowScreenCapture: async () => void (phone.isCaptured = true),
    ...(require('react-native').Platform.OS === 'ios' && iosOnly),
  };
  return { __esModule: true, default: native, phone };
});

jest.mock('expo-notifications', () => {
  const listen = () => ({ remove() {} });
  return {
    setNotificationHandler() {},
    addNotificationReceivedListener: listen,
    addNotificationResponseReceivedListener: listen,
    getLastNotificationResponse: () => null,
    getPermissionsAsync: async () => ({ granted: false }),
    requestPermissionsAsync: async () => ({ granted: false }),
    setBadgeCountAsync: async () => true,
  };
});

jest.mock('expo-linking', () => {
  const { DeviceEventEmitter } = require('react-native');
  let latest: string | null = null;
  return {
    getLinkingURL: () => latest,
    clearInitialURL: () => void (latest = null),
    addEventListener: (type: string, listener: () => void) =>
      DeviceEventEmitter.addListener(type, listener),
    // The system passes links with the app's URL schemes to the app
    async openURL(url: string) {
      latest = url;
      DeviceEventEmitter.emit('url', { url });
    },
  };
});

jest.mock('expo-secure-store', () => {
  const values = new Map<string, string>();
  const checkKey = (key: string) => {
    if (!/^[\w.-]+$/.test(key)) throw new Error(`Invalid key provided to SecureStore: ${key}`);
    return key;
  };
  return {
    getItemAsync: async (key: string) => values.get(checkKey(key)) ?? null,
    setItemAsync: async (key: string, value: string) => void values.set(checkKey(key), value),
    deleteItemAsync: async (key: string) => void values.delete(checkKey(key)),
  };
});

jest.mock('expo-sqlite/kv-store', () => {
  const files: Record<string, Map<string, string>> = {};
  return {
    SQLiteStorage: function (name: string) {
      const entries = (files[name] ??= new Map());
      const engine = require('../support/memoryStores').openEngine(name, entries);
      return {
        ...engine,
        setItem: (key: string, value: string) => engine.multiSet([[key, value]]),
        getItemSync: (key: string) => entries.get(key) ?? null,
        setItemSync: (key: string, value: string) => void entries.set(key, value),
      };
    },
  };
});
