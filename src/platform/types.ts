import type { AlertButton, AlertOptions } from 'react-native';

/** What a platform's key-value store has to do; `keyValueStore` adds the operations on one key. */
export interface StoreEngine<Key extends string = string> {
  /** Entries in the order of the keys; null for a key that is not there. */
  multiGet(keys: readonly Key[]): Promise<[Key, string | null][]>;
  /** Writes all entries or, when it fails, none. */
  multiSet(entries: readonly (readonly [Key, string])[]): Promise<void>;
  /** Removes all keys or, when it fails, none; missing keys are no failure. */
  multiRemove(keys: readonly Key[]): Promise<void>;
  getAllKeys(): Promise<Key[]>;
}

export interface KeyValueStore<Key extends string = string> extends StoreEngine<Key> {
  getItem(key: Key): Promise<string | null>;
  setItem(key: Key, value: string): Promise<void>;
  removeItem(key: Key): Promise<void>;
}

/** Texts kept by the platform's keystore, which never leave this device, not even in a backup. */
export interface SecureStore {
  getItem(key: string): Promise<string | null>;
  setItem(key: string, value: string): Promise<void>;
  deleteItem(key: string): Promise<void>;
}

export interface BiometricCapability {
  /** The phone has a fingerprint or face scanner. */
  available: boolean;
  /** The user has taught it a finger or face. */
  enrolled: boolean;
}

export interface BiometricPrompt {
  promptMessage: string;
  fallbackLabel?: string;
  cancelLabel?: string;
  /** False spares Android's extra tap after a recognised face. */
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

/** Opens a dialog with the buttons and rules of the toolkit's `Alert.alert`. */
export type ShowDialog = (
  title: string,
  message?: string,
  buttons?: DialogButton[],
  options?: DialogOptions,
) => void;

export interface CacheFolder {
  /** The address of a file, or null when it isn't there. */
  locationOf(fileName: string): string | null;
  /** Replaces the file and gives its address once all of it is there. */
  write(fileName: string, content: Uint8Array): Promise<string>;
  /** A missing file is no failure. */
  remove(fileName: string): void;
  clear(): void;
}

/** Text files on their way out of the app and into it. */
export interface Files {
  /** Replaces a file that the system may delete at any time, and gives its address. */
  writeTemporary(folder: string, fileName: string, text: string): Promise<string>;
  deleteTemporary(folder: string, extension: string): Promise<void>;
  read(uri: string): Promise<string>;
  /** Into a place of the user's choice, never over an earlier file. Rejects when they cancel. */
  save(fileName: string, text: string): Promise<void>;
  canShare(uri: string): Promise<boolean>;
  /** Whether it was shared, or the sheet dismissed. Undefined where the platform does not tell. */
  share(uri: string, title: string): Promise<boolean | undefined>;
}
