import { LedgerDeviceNotConnectedError } from '../accounts/errors';
import type { LedgerConnectOptions, LedgerDeviceInfo } from './types';

/** Ledger devices over Bluetooth and USB. Without a transport wired, none is ever known. */
export class LedgerTransportService {
  private static readonly instance = new LedgerTransportService();

  static getInstance(): LedgerTransportService {
    return LedgerTransportService.instance;
  }

  async initialize(options?: {
    enableBle?: boolean;
    enableUsb?: boolean;
    autoStartDiscovery?: boolean;
  }): Promise<void> {}

  getDevices(): LedgerDeviceInfo[] {
    return [];
  }

  getConnectedDevice(): LedgerDeviceInfo | null {
    return null;
  }

  /** The device once it is usable, or null when the time is over. */
  async waitForDevice(deviceId: string, timeoutMs = 15_000): Promise<LedgerDeviceInfo | null> {
    return null;
  }

  /** Resolves once the device is the connected one. */
  async connect(deviceId: string, options?: LedgerConnectOptions): Promise<unknown> {
    throw new LedgerDeviceNotConnectedError();
  }
}

export const ledgerTransportService = LedgerTransportService.getInstance();
