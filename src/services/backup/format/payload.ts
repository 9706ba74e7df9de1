import { type JsonObject, asObject } from '@/utils/json/untrustedJson';

/**
 * The decrypted content of a backup file. Don't rename any fields, as other versions of the app read them. The content
 * of the last three fields is defined in `services/preferences/settings`.
 */
export interface BackupPayload {
  version: 1;
  createdAt: string;
  appVersion: string;
  accounts: BackupAccountEntry[];
  settings: object;
  friends: object[];
  experimental: object;
}

/**
 * The common fields, followed by those of each account type. A rekeyed account also has the fields of its own type,
 * such as its recovery phrase, as it may be rekeyed on one network only.
 */
export interface BackupAccountEntry {
  id: string;
  address: string;
  type: string;
  label?: string;
  color: string;
  publicKey: string;
  createdAt: string;
  importedAt?: string;
  avatarUrl?: string;
  isHidden: boolean;

  mnemonic?: string;
  derivationPath?: string;
  hasBackup?: boolean;

  source?: string;
  notes?: string;

  authAddress?: string;
  rekeyedAt?: string;
  originalOwner?: boolean;
  canSign?: boolean;
  rekeyedFrom?: string;

  deviceId?: string;
  derivationIndex?: number;
  ledgerDerivationPath?: string;
  deviceName?: string;

  signerDeviceId?: string;
  signerDeviceName?: string;
  /** An ISO 8601 time, unlike the number in `PairedSigner`. */
  pairedAt?: string;
  lastSigningActivity?: string;
}

/** Returns the value at a path, such as "settings.theme.mode". */
export const valueAt = (payload: unknown, path: string): unknown =>
  path.split('.').reduce((part, name) => asObject(part)[name], payload);

export function setValueAt(payload: object, path: string, value: unknown): void {
  const names = path.split('.');
  const last = names.pop()!;
  const part = names.reduce(
    (part, name) => (part[name] ??= {}) as JsonObject,
    payload as JsonObject,
  );
  part[last] = value;
}
