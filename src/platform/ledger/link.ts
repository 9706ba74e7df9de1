import type Transport from '@ledgerhq/hw-transport';

export interface DiscoveredLedger {
  /** Bluetooth: the system's identifier; USB: "<vendor id>:<product id>". */
  id: string;
  name?: string;
  modelId?: string;
  rssi?: number;
  vendorId?: number;
  productId?: number;
  open(): Promise<Transport>;
}

export type LedgerDiscoveryEvent =
  { type: 'add' | 'update'; device: DiscoveredLedger } | { type: 'remove'; id: string };

export interface LedgerDiscoveryObserver {
  next(event: LedgerDiscoveryEvent): void;
  error(failure: unknown): void;
  complete(): void;
}

/** A kind of connection to Ledger devices. Its libraries are loaded when it is first used. */
export interface LedgerLink {
  isSupported(): Promise<boolean>;
  /** Asks the user for the permissions that a scan needs. Resolves to whether they were granted. */
  authorise?(): Promise<boolean>;
  /** Whether the permissions are granted. Does not ask the user. */
  isAuthorised?(): Promise<boolean>;
  /** Reports devices until the returned function is called. */
  watch(observer: LedgerDiscoveryObserver): () => void;
  /** Opens a device by the id of an earlier run, without scanning for it. */
  openKnown(id: string): Promise<Transport>;
}

/** A link that the platform doesn't support is undefined, such as USB on iPhones. */
export interface LedgerLinks {
  ble?: LedgerLink;
  usb?: LedgerLink;
}

export const usbId = (device: { vendorId: number; productId: number }) =>
  `${device.vendorId}:${device.productId}`;

export function parseUsbId(id: string): { vendorId: number; productId: number } {
  const [, vendorId, productId] = /^(\d+):(\d+)$/.exec(id) ?? [];
  if (!vendorId || !productId) throw new Error('USB descriptor missing for Ledger device');
  return { vendorId: Number(vendorId), productId: Number(productId) };
}
