/** What is known of a Ledger device, connected or not. */
export interface LedgerDeviceInfo {
  /** Bluetooth: the scanned identifier; USB: "<vendor id>:<product id>". */
  id: string;
  name: string;
  type: 'ble' | 'usb';
  /** True only for the device of the open connection. */
  connected: boolean;
  modelId?: string;
  rssi?: number;
  productId?: number;
  vendorId?: number;
  /** ISO 8601 */
  lastSeen: string;
  lastConnected?: string;
}

/** What is not known yet is absent. */
export interface LedgerPermissions {
  bluetoothAuthorized?: boolean;
  usbAuthorized?: boolean;
}

export interface LedgerEvents {
  /** A search has found the device, or it is remembered from before. */
  deviceDiscovered: LedgerDeviceInfo;
  deviceUpdated: LedgerDeviceInfo;
  deviceRemoved: { id: string };
  connected: LedgerDeviceInfo;
  disconnected: LedgerDeviceInfo | { id: string };
  permissions: LedgerPermissions;
  error: Error;
}

/** An absent transport counts as true. */
export interface LedgerSearch {
  ble?: boolean;
  usb?: boolean;
}

/** A device by its id or, where a key is named, any that holds it. */
export interface WantedLedger {
  deviceId: string;
  address?: string;
  derivationIndex?: number;
}

/** What has to happen before a device can be used. */
export interface LedgerStage {
  status: 'searching' | 'connecting' | 'device_locked' | 'app_required' | 'error';
  text?: string;
  device?: LedgerDeviceInfo;
}

/** Whoever keeps a device's user company. */
export interface LedgerWatch {
  /** Nobody waits any longer. */
  signal?: AbortSignal;
  /** Told what the device's user has to see to, which is then waited for. */
  onLedgerStage?: (stage: LedgerStage) => void;
}

/** An account of the connected device, as the device itself gives it. */
export interface LedgerDerivedAccount {
  address: string;
  /** 64 hexadecimal digits. */
  publicKey: string;
  /** "m/44'/283'/<derivationIndex>'/0/0" */
  derivationPath: string;
  derivationIndex: number;
}

/** How the accounts of consecutive indexes are read. */
export interface LedgerWindowOptions {
  /** The device also shows the first address, and waits until its user has approved it. */
  displayFirst?: boolean;
  /** Told of each account as soon as the device has given it. */
  onDerived?: (account: LedgerDerivedAccount) => void;
}

export interface LedgerConnectOptions {
  /** How long to wait for a connect to another device that is under way. */
  timeoutMs?: number;
  transportType?: 'ble' | 'usb';
  forceReconnect?: boolean;
  /** Whoever has it leaves the connect to the others that wait for it; without any it ends. */
  signal?: AbortSignal;
}

export interface LedgerAppInfo {
  name: string;
  version: string;
}

export interface LedgerSignResult {
  txID: string;
  /** 64 bytes */
  signature: Uint8Array;
  /** The encoded signed transaction. */
  signedTransaction: Uint8Array;
}
