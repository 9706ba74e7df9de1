// The native modules that the app needs to start, to keep accounts and to pay. Others exist, but do nothing.
import { pbkdf2Sync, randomFillSync } from 'node:crypto';
import type { DatabaseSync } from 'node:sqlite';
import { version as nitroVersion } from 'react-native-nitro-modules/package.json';
import type { Device } from './App';
import { createFileSystem, pickFile } from './fileSystem';
import { quiet } from './quiet';
import { frame, insets } from './Screen';
import { createSqlite } from './sqlite';
import { createWebSockets } from './webSockets';

/** What the phone keeps when the app ends. */
export const createStorage = () => ({
  secrets: new Map<string, string>(),
  databases: new Map<string, DatabaseSync>(),
  /** By their URI */
  files: new Map<string, string>(),
});
export type Storage = ReturnType<typeof createStorage>;

type Modules = Record<string, object>;

const window = { width: 390, height: 844, scale: 3, fontScale: 1 };

const constants = (values: object) => ({ getConstants: () => values });

/** Libraries whose module installs functions in the global object of the app. */
const installers = (phone: Record<string, unknown>): Modules => ({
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
      phone.__reanimatedModuleProxy = quiet({});
      return true;
    },
  },
  RNGestureHandlerModule: { install: () => true },
});

/** Modules of older phones and of development: the app does without them. */
const ABSENT = /^(UIManager|Expo.*|EX.*|NativeUnimoduleProxy)$/;

export interface Runtime {
  emit: (name: string, event: unknown) => void;
  now: () => number;
}

const platforms = {
  android: { Version: 35, Release: '15' },
  ios: { osVersion: '19.0', systemName: 'iOS', interfaceIdiom: 'phone' },
};

export function reactNativeModules(
  phone: Record<string, unknown>,
  { os, screen, dialogs }: Device,
  { emit, now }: Runtime,
) {
  const modules: Modules = {
    PlatformConstants: constants({ ...platforms[os], reactNativeVersion: {} }),
    DeviceInfo: constants({ Dimensions: { window, screen: window } }),
    AppState: constants({ initialAppState: 'active' }),
    RNCSafeAreaContext: constants({ initialWindowMetrics: { frame, insets } }),
    NativeMicrotasksCxx: { queueMicrotask },
    NativePerformanceCxx: { now, timeOrigin: () => 0 },
    NativeDOMCxx: screen.dom,
    DialogManagerAndroid: dialogs.DialogManagerAndroid,
    AlertManager: dialogs.AlertManager,
    WebSocketModule: createWebSockets(emit),
    ...installers(phone),
  };
  const made: Modules = {};
  return new Proxy(modules, {
    get: (_, name: string) =>
      ABSENT.test(name) ? null : (made[name] ??= quiet({ ...constants({}), ...modules[name] })),
  });
}

/** The base of Expo's native modules and of their objects. */
export class NativeObject {
  private readonly listeners = new Set<{ name: string; listener: (...args: unknown[]) => void }>();

  addListener(name: string, listener: () => void) {
    const entry = { name, listener };
    this.listeners.add(entry);
    return { remove: () => void this.listeners.delete(entry) };
  }
  emit(event: string, ...args: unknown[]) {
    for (const { name, listener } of this.listeners) if (name === event) listener(...args);
  }
}

class NativeResponse extends NativeObject {
  /** The subclass in `expo/fetch` must not have a member of this name. */
  answer!: Response;
  get status() {
    return this.answer.status;
  }
  get statusText() {
    return this.answer.statusText;
  }
  get url() {
    return this.answer.url;
  }
  get _rawHeaders() {
    return [...this.answer.headers];
  }
  arrayBuffer() {
    return this.answer.arrayBuffer();
  }
  text() {
    return this.answer.text();
  }
  async startStreaming() {
    return new Uint8Array(await this.answer.arrayBuffer());
  }
}

class NativeRequest extends NativeObject {
  constructor(private readonly response: NativeResponse) {
    super();
  }
  async start(url: string, { method, headers }: RequestInit, body: BodyInit | null) {
    this.response.answer = await fetch(url, { method, headers, body });
  }
  cancel() {}
}

export function expoModules({ storage: { secrets, databases, files } }: Device) {
  const modules: Modules = {
    ExpoSQLite: createSqlite(databases),
    ExpoSecureStore: {
      getValueWithKeyAsync: async (key: string) => secrets.get(key) ?? null,
      setValueWithKeyAsync: async (value: string, key: string) => void secrets.set(key, value),
      deleteValueWithKeyAsync: async (key: string) => void secrets.delete(key),
    },
    FileSystem: createFileSystem(files),
    ExpoDocumentPicker: { getDocumentAsync: async () => pickFile(files) },
    ExpoCrypto: { getRandomValues: randomFillSync },
    ExpoFetchModule: { NativeRequest, NativeResponse },
    ExpoUpdates: { isEnabled: false, manifestString: null },
    ExpoLocalization: { getLocales: () => [{ decimalSeparator: '.' }] },
    ExpoFontLoader: { getLoadedFonts: () => ['ionicons'] },
    ExpoNotificationPermissionsModule: {
      getPermissionsAsync: async () => ({ granted: false }),
      requestPermissionsAsync: async () => ({ granted: false }),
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
