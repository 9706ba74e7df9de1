import type { DatabaseSync } from 'node:sqlite';
import type { NativeDialogs } from '~/tests/support/NativeDialogs';
import type { Screen } from '../Screen';

/** What the phone keeps when the app ends. */
export const createStorage = () => ({
  secrets: new Map<string, string>(),
  databases: new Map<string, DatabaseSync>(),
  /** By their URI */
  files: new Map<string, string>(),
});

/** What native code uses of the phone. */
export interface Device {
  os: 'android' | 'ios';
  devnet: string;
  fontScale: number;
  storage: ReturnType<typeof createStorage>;
  screen: Screen;
  dialogs: NativeDialogs;
  /** By the number that the app has given them */
  sockets: Map<number, WebSocket>;
  openingLink?: string;
  notifications: {
    /** The phone doesn't say before whether they are allowed */
    settingIsRead: Promise<void>;
    /** The app has asked the user to allow them */
    wereAskedFor: boolean;
  };
  /** Its owner has enrolled a fingerprint, but uses another finger. */
  hasFingerprint: boolean;
  restart: () => void;
}

/** What native code uses of the JavaScript engine. */
export interface Runtime {
  emit: (name: string, event: unknown) => void;
  now: () => number;
  /** Never resolves once the app has ended. */
  whileRunning: <T>(work: Promise<T>) => Promise<T>;
}
