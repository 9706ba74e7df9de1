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
