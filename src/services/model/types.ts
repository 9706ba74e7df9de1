/** Where the key is that signs for an account. */
export const AccountType = {
  /** On this phone, encrypted. */
  STANDARD: 'standard',
  /** Unknown: the wallet only shows the account. */
  WATCH: 'watch',
  /** The key of another account, the auth address. */
  REKEYED: 'rekeyed',
  /** On a Ledger device. */
  LEDGER: 'ledger',
  /** On an air-gapped second phone. */
  REMOTE_SIGNER: 'remote_signer',
} as const;

export type AccountType = (typeof AccountType)[keyof typeof AccountType];

/** All times have the format of `Date.toISOString`. */
export interface CommonAccountFields {
  /** Never changes, not even if the account's type does. */
  id: string;
  address: string;
  /** 32 bytes as 64 lower-case hexadecimal digits. */
  publicKey: string;
  label?: string;
  /** "#RRGGBB" */
  color: string;
  isHidden: boolean;
  createdAt: string;
  importedAt?: string;
  lastUsed: string;
  avatarUrl?: string;
  avatarUpdatedAt?: string;
}

export interface StandardAccountRecord extends CommonAccountFields {
  type: typeof AccountType.STANDARD;
  /** Always empty in the stored record. Set only in the results of imports. */
  mnemonic: string;
  hasBackup: boolean;
  derivationPath?: string;
}

export interface WatchAccountRecord extends CommonAccountFields {
  type: typeof AccountType.WATCH;
  source: string;
  notes?: string;
}

/** The fields that depend on the account's type. */
type KindOf<T extends CommonAccountFields> = Omit<T, keyof CommonAccountFields>;

export type OwnKind =
  | KindOf<StandardAccountRecord>
  | KindOf<WatchAccountRecord>
  | KindOf<LedgerAccountRecord>
  | KindOf<RemoteSignerAccountRecord>;

export interface RekeyedAccountRecord extends CommonAccountFields {
  type: typeof AccountType.REKEYED;
  authAddress: string;
  /** Whether the account was a standard account of this wallet before it was rekeyed. */
  originalOwner: boolean;
  canSign: boolean;
  rekeyedFrom?: string;
  rekeyedAt?: string;
  /** What the account is without the rekey. Read it with `ownAccount`. */
  ownKind?: OwnKind;
}

export interface LedgerAccountRecord extends CommonAccountFields {
  type: typeof AccountType.LEDGER;
  deviceId: string;
  deviceName?: string;
  derivationIndex: number;
  /** "m/44'/283'/<derivationIndex>'/0/0" */
  derivationPath: string;
  lastDeviceConnection?: string;
}

export interface RemoteSignerAccountRecord extends CommonAccountFields {
  type: typeof AccountType.REMOTE_SIGNER;
  signerDeviceId: string;
  signerDeviceName?: string;
  pairedAt: string;
  lastSigningActivity?: string;
}

export type AccountRecord =
  | StandardAccountRecord
  | WatchAccountRecord
  | RekeyedAccountRecord
  | LedgerAccountRecord
  | RemoteSignerAccountRecord;

/**
 * Nothing reads these fields. They only belong to the format of the stored wallet. Which lock applies is stored by
 * `services/keyStore/records/authSettings`.
 */
export interface UnusedWalletSettings {
  theme: string;
  currency: string;
  hideSmallBalances: boolean;
  requireBiometric: boolean;
  autoLock: number;
  notifications: {
    transactionAlerts: boolean;
    priceAlerts: boolean;
    securityAlerts: boolean;
    pushNotifications: boolean;
  };
}

export interface WalletSettings extends UnusedWalletSettings {
  /** Locale tag for formatted amounts. Null and "system" mean the device's locale. */
  numberLocale: string | null;
}

export interface WalletRecord {
  id: string;
  version: string;
  createdAt: string;
  accounts: AccountRecord[];
  activeAccountId: string;
  settings: WalletSettings;
  /** Ids of accounts whose keys must still be deleted from this phone. */
  keysToDelete?: string[];
  /** Set by a restore until the user has chosen a new PIN. */
  isPinToBeSet?: boolean;
  /** Set by a restore until the app's mode is next read. */
  restoredMode?: 'wallet' | 'signer';
}

/** An account found on a Ledger. */
export interface DetectedLedgerAccount {
  derivationIndex: number;
  derivationPath: string;
  address: string;
  publicKey: string;
  existsInWallet: boolean;
  accountId?: string;
  accountLabel?: string;
}
