import type Transport from '@ledgerhq/hw-transport';

/** What a Ledger device says of itself while it is being looked for. */
export interface SeenLedger {
  /** Bluetooth: the system's identifier; USB: "<vendor id>:<product id>". */
  id: string;
  name?: string;
  modelId?: string;
  rssi?: number;
  vendorId?: number;
  productId?: number;
  open(): Promise<Transport>;
}

export type LedgerReport =
  { type: 'add' | 'update'; device: SeenLedger } | { type: 'remove'; id: string };

export interface LedgerObserver {
  next(report: LedgerReport): void;
  error(failure: unknown): void;
  complete(): void;
}

/** One way to reach Ledger devices. Its libraries load when it is first used. */
export interface LedgerLink {
  isSupported(): Promise<boolean>;
  /** Asks the user for what the system demands before a search. False when it was refused. */
  authorise?(): Promise<boolean>;
  /** Whether the user allows it by now, without asking. */
  isAuthorised?(): Promise<boolean>;
  /** Reports devices until the returned function is called. */
  watch(observer: LedgerObserver): () => void;
  /** Opens a device that is known from before and was not reported in this run. */
  openKnown(id: string): Promise<Transport>;
}

/** A link is missing where the platform has none by its nature, such as USB on iPhones. */
export interface LedgerLinks {
  ble?: LedgerLink;
  usb?: LedgerLink;
}

export const usbId = (device: { vendorId: number; productId: number }) =>
  `${device.vendorId}:${device.productId}`;

export function usbIds(id: string): { vendorId: number; productId: number } {
  const [, vendorId, productId] = /^(\d+):(\d+)$/.exec(id) ?? [];
  if (!vendorId || !productId) throw new Error('USB descriptor missing for Ledger device');
  return { vendorId: Number(vendorId), productId: Number(productId) };
}
