import type { LedgerWindowOptions } from '@/services/ledger/types';
import type { AccountType } from '@/services/model/types';

interface Appearance {
  label?: string;
  /** "#RRGGBB"; one of the account colours when absent. */
  color?: string;
}

export type CreateStandardAccountParams = Appearance;

/** If both are set, the mnemonic is used and the private key is ignored. */
export interface ImportStandardAccountParams extends Appearance {
  type?: typeof AccountType.STANDARD;
  /** The label without a `label`, unless the wallet already has the account: that keeps its own. */
  defaultLabel?: string;
  mnemonic?: string;
  /** 64 bytes as hexadecimal digits. */
  privateKey?: string;
}

export interface AddWatchAccountParams {
  type?: typeof AccountType.WATCH;
  address: string;
  label?: string;
  notes?: string;
}

export interface ImportLedgerAccountParams extends Appearance {
  type?: typeof AccountType.LEDGER;
  deviceId: string;
  deviceName?: string;
  derivationIndex: number;
  /** If set, it must match the path that the device returns. */
  derivationPath?: string;
}

export interface DetectLedgerAccountsOptions extends LedgerWindowOptions {
  startIndex?: number;
  count?: number;
  deviceId?: string;
}

/** An account that `AuthAccountDiscoveryService` has found. */
export interface ImportAuthAccountParams extends Appearance {
  authAccount: {
    address: string;
    authAddress: string;
    networkName: string;
    /** Milliseconds since the epoch. */
    firstSeen?: number;
  };
  notes?: string;
}

export interface DetectRekeyedAccountParams {
  originalAddress: string;
  authAddress: string;
  canSign?: boolean;
  label?: string;
  rekeyedFrom?: string;
}

export interface AddRemoteSignerAccountParams extends Appearance {
  type?: typeof AccountType.REMOTE_SIGNER;
  address: string;
  publicKey: string;
  signerDeviceId: string;
  signerDeviceName: string;
}
