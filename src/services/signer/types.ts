/** "signer" is for an offline phone that only signs. Changing it restarts the app. */
export type AppMode = 'wallet' | 'signer';

/** The configuration of this phone as a signer. */
export interface SignerConfig {
  deviceId: string;
  deviceName: string;
  /** Not used any more, but part of the stored format. */
  requirePinPerTxn: boolean;
}

/** A signer phone that is paired with this wallet. Times are in milliseconds since the epoch. */
export interface PairedSigner {
  deviceId: string;
  /** Missing if the signer has no name. */
  deviceName?: string;
  pairedAt: number;
  /** The addresses of the accounts imported from it. */
  addresses: string[];
  lastActivity?: number;
}
