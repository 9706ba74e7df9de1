/** "signer" is for a phone that is kept offline and only signs; changed with a restart. */
export type AppMode = 'wallet' | 'signer';

/** This phone as a signer. */
export interface SignerConfig {
  deviceId: string;
  deviceName: string;
  /** Always false; kept for the stored form. */
  requirePinPerTxn: boolean;
}

/** A signer phone that this wallet knows. Times are ms since the epoch. */
export interface PairedSigner {
  deviceId: string;
  /** Absent when the signer's code had none. */
  deviceName?: string;
  pairedAt: number;
  /** Of the accounts imported from it. */
  addresses: string[];
  lastActivity?: number;
}
