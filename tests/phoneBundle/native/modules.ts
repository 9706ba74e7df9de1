// The native modules that the app needs for the journeys. Others exist, but do nothing.
import { pbkdf2Sync, randomFillSync } from 'node:crypto';
import { version as nitroVersion } from 'react-native-nitro-modules/package.json';
import { createNativeFetch } from '~/tests/support/nativeFetch';
import { insets, size } from '../layout';
import { frame } from '../Screen';
import type { Device, Runtime } from './device';
import { createFileSystem, pickFile } from './fileSystem';
import { NativeObject } from './NativeObject';
import { quiet } from './quiet';
import { createSqlite } from './sqlite';
import { createWebSockets } from './webSockets';

type Modules = Record<string, object>;

const constants = (values: object) => ({ getConstants: () => values });

/** The level of a fingerprint that no photograph can fool. */
const BIOMETRIC_STRONG = 3;

/** Reanimated's number for this type of animation. */
const ENTERING = 1;

/** Libraries whose module installs functions in the global object of the app. */
const installers = (phone: Record<string, unknown>, { os, screen }: Device): Modules => ({
  NitroModules: {
    install() {
      phone.NitroModulesProxy = quiet({
        version: nitroVersion,
        box: () => ({ unbox: () => ({ isHybridObject: () => false }) }),
        createHybridObject: () =>
          quiet({
            pbkdf2: async (...args: Parameters<typeof pbkdf2Sync>) => pbkdf2Sync(...args).buffer,
          }),
      });
    },
  },
  // Animations run in another JavaScript engine, which is missing: animated values keep their first value
  WorkletsModule: {
    installTurboModule() {
      phone.__workletsModuleProxy = quiet(
        { synchronizableGetDirty: () => false },
        () => () => ({}),
      );
      return true;
    },
  },
  ReanimatedModule: {
    installTurboModule() {
      phone._REANIMATED_IS_REDUCED_MOTION = os === 'android';
      phone.__reanimatedModuleProxy = quiet({
        configureLayoutAnimationBatch: (animations: { viewTag: number; type: number }[]) => {
          for (const { viewTag, type } of animations)
            if (type === ENTERING && os === 'android') screen.lose(viewTag);
        },
      });
      return true;
    },
  },
  RNGestureHandlerModule: { install: () => true },
});

/** Modules of older phones and of development: the app does without them. */
const ABSENT = /^(UIManager|Expo.*|EX.*|NativeUnimoduleProxy)$/;

const platforms = {
  android: { Version: 35, Release: '15' },
  ios: { osVersion: '19.0', systemName: 'iOS', interfaceIdiom: 'phone' },
};

export function reactNativeModules(
  phone: Record<string, unknown>,
  device: Device,
  runtime: Runtime,
) {
  const { os, fontScale, screen, dialogs } = device;
  const window = { ...size, scale: 3, fontScale };
  const modules: Modules = {
    PlatformConstants: constants({ ...platforms[os], reactNativeVersion: {} }),
    DeviceInfo: constants({ Dimensions: { window, screen: window } }),
    AppState: constants({ initialAppState: 'active' }),
    RNCSafeAreaContext: constants({ initialWindowMetrics: { frame, insets } }),
    NativeMicrotasksCxx: { queueMicrotask },
    NativePerformanceCxx: { now: runtime.now, timeOrigin: () => 0 },
    NativeDOMCxx: screen.dom,
    DialogManagerAndroid: dialogs.DialogManagerAndroid,
    AlertManager: dialogs.AlertManager,
    RNCNetInfo: {
      getCurrentState: async () => ({ type: 'wifi', isConnected: true, isInternetReachable: true }),
    },
    WebSocketModule: createWebSockets(device, runtime),
    ...installers(phone, device),
  };
  const made: Modules = {};
  return new Proxy(modules, {
    get: (_, name: string) =>
      ABSENT.test(name) ? null : (made[name] ??= quiet({ ...constants({}), ...modules[name] })),
  });
}

export function expoModules(device: Device, { whileRunning }: Runtime) {
  const { os, screen, storage } = device;
  const { secrets, databases, files } = storage;
  const modules: Modules = {
    ExpoSQLite: createSqlite(databases),
    ExpoSecureStore: {
      getValueWithKeyAsync: async (key: string) => secrets.get(key) ?? null,
      setValueWithKeyAsync: async (value: string, key: string) => void secrets.set(key, value),
      deleteValueWithKeyAsync: async (key: string) => void secrets.delete(key),
    },
    FileSystem: createFileSystem(files),
    ExpoDocumentPicker: {
      // Answers before its sheet has gone (`DocumentPickerModule.swift`)
      getDocumentAsync: async () => {
        screen.closeSheet();
        return pickFile(files);
      },
    },
    ExpoLocalAuthentication: {
      hasHardwareAsync: async () => device.hasFingerprint,
      isEnrolledAsync: async () => device.hasFingerprint,
      getEnrolledLevelAsync: async () => (device.hasFingerprint ? BIOMETRIC_STRONG : 0),
      authenticateAsync: async () => ({ success: false, error: 'user_cancel' }),
    },
    ExpoCrypto: { getRandomValues: randomFillSync },
    ExpoFetchModule: createNativeFetch(os, NativeObject, whileRunning),
    ExpoLinking: {
      getLinkingURL: () => device.openingLink ?? null,
      clearInitialURL: () => void (device.openingLink = undefined),
    },
    ExpoUpdates: { isEnabled: false, manifestString: null },
    ExpoLocalization: { getLocales: () => [{ decimalSeparator: '.' }] },
    ExpoFontLoader: { getLoadedFonts: () => ['ionicons'] },
    ExpoNotificationPermissionsModule: {
      getPermissionsAsync: async () => {
        await device.notifications.settingIsRead;
        return { granted: false };
      },
      requestPermissionsAsync: async () => {
        device.notifications.wereAskedFor = true;
        return { granted: false };
      },
    },
  };
  const made: Modules = {};
  const create = (name: string) => {
    if (/^[A-Z]/.test(name)) return class extends NativeObject {};
    return name.endsWith('Async') ? async () => null : () => {};
  };
  return new Proxy(modules, {
    get: (_, name: string) =>
      /ExpoGo|DevLauncher|NativeModulesProxy|Observe|AppMetrics/.test(name)
        ? undefined
        : (made[name] ??= quiet(
            Object.assign(new NativeObject(), { ViewPrototypes: {} }, modules[name]),
            create,
          )),
  });
}
