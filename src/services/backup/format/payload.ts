import type { Friend } from '@/services/friends/friend';
import type { PinTimeout } from '@/services/keyStore/records/records';
import type { AppMode } from '@/services/signer/types';
import type { NftThemeRecord } from '@/theme/settings/themeStorage';

/** What a backup file holds under its encryption. Other versions of the app read it: members keep their names. */
export interface BackupPayload {
  version: 1;
  createdAt: string;
  appVersion: string;
  accounts: BackupAccountEntry[];
  settings: BackupSettings;
  friends: Friend[];
  experimental: { swapEnabled: boolean; messagingEnabled: boolean };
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

export interface BackupPairedSigner {
  deviceId: string;
  deviceName?: string;
  pairedAt: number;
  addresses: string[];
  lastActivity?: number;
}

export interface BackupSettings {
  theme: {
    mode: string;
    nftTheme: NftThemeRecord | null;
    nftThemeEnabled: boolean;
    selectedPaletteIndex: number;
    backgroundImageEnabled: boolean;
    overlayIntensity: number;
  };
  security: { pinTimeout: PinTimeout; biometricEnabled: boolean };
  network: string | null;
  assetFilters: {
    sortBy: string;
    sortOrder: string;
    balanceThreshold: number;
    valueThreshold: number;
    nativeTokensFirst: boolean;
  };
  remoteSigner: {
    appMode: AppMode;
    signerConfig: { deviceId: string; deviceName: string; requirePinPerTxn: boolean } | null;
    pairedSigners: BackupPairedSigner[];
  };
}
