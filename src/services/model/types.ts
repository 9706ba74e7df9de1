/** Where an account's key lives, and with it who can sign for the account. */
export const AccountType = {
  /** On this phone, encrypted in the secure store. */
  STANDARD: 'standard',
  /** Nowhere the wallet knows of: the address is only watched. */
  WATCH: 'watch',
  /** The account at the on-chain auth address signs. */
  REKEYED: 'rekeyed',
  /** On a Ledger device. */
  LEDGER: 'ledger',
  /** On a second, air-gapped phone. */
  REMOTE_SIGNER: 'remote_signer',
} as const;

export type AccountType = (typeof AccountType)[keyof typeof AccountType];

/** All times are ISO 8601 texts in UTC with milliseconds, as `Date.toISOString` writes them. */
export interface CommonAccountFields {
  /** Never changes, also not when the account changes its kind. */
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
  /** Empty in every stored copy; only an import's answer carries the phrase. */
  mnemonic: string;
  hasBackup: boolean;
  derivationPath?: string;
}

export interface WatchAccountRecord extends CommonAccountFields {
  type: typeof AccountType.WATCH;
  source: string;
  notes?: string;
}

/** The fields of an account's own kind. */
type KindOf<T extends CommonAccountFields> = Omit<T, keyof CommonAccountFields>;

export type OwnKind =
  | KindOf<StandardAccountRecord>
  | KindOf<WatchAccountRecord>
  | KindOf<LedgerAccountRecord>
  | KindOf<RemoteSignerAccountRecord>;

export interface RekeyedAccountRecord extends CommonAccountFields {
  type: typeof AccountType.REKEYED;
  authAddress: string;
  /** The account was a standard account of this wallet before it was rekeyed. */
  originalOwner: boolean;
  canSign: boolean;
  rekeyedFrom?: string;
  rekeyedAt?: string;
  /**
   * What the account was before. A rekey holds on one network only: on the other the account's own key
   * still signs, and so it does for accounts rekeyed to this one. Read it with `ownAccount`.
   */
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

/** Much of it nothing obeys any more, the lock least of all. It is kept for wallets and backups that hold it. */
export interface WalletSettings {
  theme: string;
  currency: string;
  /** Locale tag of formatted amounts; null or "system" follow the device. */
  numberLocale: string | null;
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

export interface WalletRecord {
  id: string;
  version: string;
  createdAt: string;
  accounts: AccountRecord[];
  activeAccountId: string;
  settings: WalletSettings;
  /** Ids of deleted or handed-over accounts whose keys are still to be deleted. */
  keysToDelete?: string[];
}

/** One derivation index of a scanned Ledger device. */
export interface DetectedLedgerAccount {
  derivationIndex: number;
  derivationPath: string;
  address: string;
  publicKey: string;
  existsInWallet: boolean;
  accountId?: string;
  accountLabel?: string;
}
