/** A Ledger device, connected or not. */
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

/** Undefined as long as the permission hasn't been checked. */
export interface LedgerPermissions {
  bluetoothAuthorized?: boolean;
  usbAuthorized?: boolean;
}

export interface LedgerEvents {
  /** The device was found by a search, or loaded from the stored list. */
  deviceDiscovered: LedgerDeviceInfo;
  deviceUpdated: LedgerDeviceInfo;
  deviceRemoved: { id: string };
  connected: LedgerDeviceInfo;
  disconnected: LedgerDeviceInfo | { id: string };
  permissions: LedgerPermissions;
  error: Error;
}

/** The transports to search. Both are true by default. */
export interface LedgerSearch {
  ble?: boolean;
  usb?: boolean;
}

/** The device with this id or, if an address is set, any device that has its key. */
export interface LedgerTarget {
  deviceId: string;
  address?: string;
  derivationIndex?: number;
}

/** Why a device can't be used yet. */
export interface LedgerStage {
  status: 'searching' | 'connecting' | 'device_locked' | 'app_required' | 'error';
  text?: string;
  device?: LedgerDeviceInfo;
}

/** A page of the device's display about a transaction. */
export interface LedgerField {
  label: string;
  value: string;
  /** The same amount as the wallet shows it. */
  meaning?: string;
}

export interface LedgerCallbacks {
  /** Cancels waiting for the device. */
  signal?: AbortSignal;
  /** Called when the user has to do something, such as unlocking the device. Without it, this is an error instead. */
  onLedgerStage?: (stage: LedgerStage) => void;
}

/** An account of the connected device. */
export interface LedgerDerivedAccount {
  address: string;
  /** 64 hexadecimal digits. */
  publicKey: string;
  /** "m/44'/283'/<derivationIndex>'/0/0" */
  derivationPath: string;
  derivationIndex: number;
}

/** Options for reading the accounts of consecutive indexes. */
export interface LedgerWindowOptions {
  /** Whether the device shows the first address and waits until the user has approved it. */
  displayFirst?: boolean;
  /** Called for each account as soon as it is derived. */
  onDerived?: (account: LedgerDerivedAccount) => void;
}

export interface LedgerConnectOptions {
  /** How long an ongoing attempt to connect to another device may continue. */
  timeoutMs?: number;
  transportType?: 'ble' | 'usb';
  forceReconnect?: boolean;
  /** Cancels waiting for the connection. The attempt itself ends when all its callers have cancelled. */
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
