import type { AlertButton, AlertOptions } from 'react-native';

/** Implemented for each platform. `keyValueStore` adds the operations on single keys. */
export interface StoreEngine<Key extends string = string> {
  /** Returns the entries in the order of the keys, with null for missing ones. */
  multiGet(keys: readonly Key[]): Promise<[Key, string | null][]>;
  /** Writes all entries or, when it fails, none. */
  multiSet(entries: readonly (readonly [Key, string])[]): Promise<void>;
  /** Removes all keys or, when it fails, none. Missing keys are ignored. */
  multiRemove(keys: readonly Key[]): Promise<void>;
  getAllKeys(): Promise<Key[]>;
}

export interface KeyValueStore<Key extends string = string> extends StoreEngine<Key> {
  getItem(key: Key): Promise<string | null>;
  setItem(key: Key, value: string): Promise<void>;
  removeItem(key: Key): Promise<void>;
}

/** Texts in the platform's keystore. They never leave the device, not even in the system's backups. */
export interface SecureStore {
  getItem(key: string): Promise<string | null>;
  setItem(key: string, value: string): Promise<void>;
  deleteItem(key: string): Promise<void>;
}

export interface BiometricCapability {
  /** Whether the phone has a fingerprint or face scanner. */
  available: boolean;
  /** Whether a finger or face is registered. */
  enrolled: boolean;
  /** Whether the user has forbidden the app to use the scanner. Only iPhones ask for that, and then seem to have none. */
  isDenied?: boolean;
}

export interface BiometricPrompt {
  promptMessage: string;
  fallbackLabel?: string;
  cancelLabel?: string;
  /** False skips Android's extra confirmation after face recognition. */
  requireConfirmation?: boolean;
}

export type BiometricAuthResult = { success: true } | { success: false; error: string };

export type BiometricType = 'fingerprint' | 'face' | 'iris' | 'none';

export interface Biometrics {
  getCapability(): Promise<BiometricCapability>;
  authenticate(prompt: BiometricPrompt): Promise<BiometricAuthResult>;
  getAuthType(): Promise<BiometricType>;
  /** Registers a platform credential; null where the platform has none. */
  registerCredential(options: unknown): Promise<unknown>;
}

export type DialogButton = AlertButton;
export type DialogOptions = AlertOptions;

/** Has the same parameters as React Native's `Alert.alert`. */
export type ShowDialog = (
  title: string,
  message?: string,
  buttons?: DialogButton[],
  options?: DialogOptions,
) => void;

export interface CacheFolder {
  /** The URI of a file, or null when it doesn't exist. */
  locationOf(fileName: string): string | null;
  /** Replaces the file, and resolves to its URI once it is written completely. */
  write(fileName: string, content: Uint8Array): Promise<string>;
  /** Ignores a missing file. */
  remove(fileName: string): void;
  clear(): void;
}

/** Exports and imports text files. */
export interface Files {
  /** Writes a file that the system may delete at any time, and returns its URI. */
  writeTemporary(folder: string, fileName: string, text: string): Promise<string>;
  deleteTemporary(folder: string, extension: string): Promise<void>;
  read(uri: string): Promise<string>;
  /** Lets the user choose a folder. Never overwrites a file. Rejects when the user cancels. */
  save(fileName: string, text: string): Promise<void>;
  canShare(uri: string): Promise<boolean>;
  /** Resolves to whether the file was shared, or to undefined where the platform doesn't tell. */
  share(uri: string, title: string): Promise<boolean | undefined>;
}
