import { type JsonObject, asObject } from '@/utils/json/untrustedJson';

/**
 * What a backup file holds under its encryption. Other versions of the app read it: members keep their names. What
 * stands in the last three is in the list of `services/preferences/settings`.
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
 * The common members, then those of its type. A rekey holds on one network only, so a "rekeyed" entry also
 * has the members of what it is by itself: its phrase, its Ledger or its signer.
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
  /** A text here, and a number in a paired signer. */
  pairedAt?: string;
  lastSigningActivity?: string;
}

/** A member of the payload by its path, such as "settings.theme.mode". */
export const valueAt = (payload: unknown, path: string): unknown =>
  path.split('.').reduce((part, name) => asObject(part)[name], payload);

export function putAt(payload: object, path: string, value: unknown): void {
  const names = path.split('.');
  const last = names.pop()!;
  const part = names.reduce(
    (part, name) => (part[name] ??= {}) as JsonObject,
    payload as JsonObject,
  );
  part[last] = value;
}
