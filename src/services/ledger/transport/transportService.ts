import type Transport from '@ledgerhq/hw-transport';

import type { LedgerLinks } from '@/platform/ledger/link';
import { ledgerLinks } from '@/platform/ledger/ledgerTransports';
import { LedgerDeviceNotConnectedError } from '@/services/model/errors';
import { DeviceSearch } from './DeviceSearch';
import { DeviceTable } from './DeviceTable';
import { LedgerConnection } from './LedgerConnection';
import { ledgerDeviceStorage } from './LedgerDeviceStorage';
import type {
  LedgerConnectOptions,
  LedgerDeviceInfo,
  LedgerEvents,
  LedgerSearch,
} from '@/services/ledger/types';
import { EventHub } from '@/utils/EventHub';

const HEALTH_CHECK_INTERVAL = 15_000;

/** Finds Ledger devices over Bluetooth and USB, and connects to one of them. */
export class LedgerTransportService {
  private static instance?: LedgerTransportService;

  private readonly events = new EventHub<LedgerEvents>('LedgerTransportService');
  private readonly devices = new DeviceTable(this.events, ledgerDeviceStorage);
  private readonly search: DeviceSearch;
  private readonly connection: LedgerConnection;
  private healthCheckTimer?: ReturnType<typeof setInterval>;

  static getInstance(): LedgerTransportService {
    return (this.instance ??= new LedgerTransportService());
  }

  constructor(links: LedgerLinks = ledgerLinks) {
    this.search = new DeviceSearch(links, this.devices, this.events, (id) =>
      this.connection.handleRemovedDevice(id),
    );
    this.connection = new LedgerConnection(links, this.devices, this.search, this.events);
  }

  /** Can be called repeatedly. Each call emits `deviceDiscovered` for all stored devices. */
  async initialize({
    enableBle = true,
    enableUsb = true,
    autoStartDiscovery = false,
  }: { enableBle?: boolean; enableUsb?: boolean; autoStartDiscovery?: boolean } = {}) {
    this.search.enable({ ble: enableBle, usb: enableUsb });
    await this.devices.loadPersistedDevices();
    if (autoStartDiscovery) await this.startDiscovery();
    this.startConnectionHealthMonitoring();
  }

  /** Returns a function that unsubscribes the listener. */
  on<Name extends keyof LedgerEvents>(
    event: Name,
    listener: (payload: LedgerEvents[Name]) => void,
  ): () => void {
    return this.events.on(event, listener);
  }

  /** Resolves when `getDevices` contains the stored devices, also if the service isn't initialized yet. */
  loadDevices(): Promise<void> {
    return this.devices.loadOnce();
  }

  getDevices(): LedgerDeviceInfo[] {
    return this.devices.list();
  }

  getConnectedDevice(): LedgerDeviceInfo | null {
    const { deviceId } = this.connection;
    return (deviceId && this.devices.get(deviceId)) || null;
  }

  getTransport(): Transport | null {
    return this.connection.transport;
  }

  /** Every call needs a later call of `stopDiscovery` for the same transports. */
  startDiscovery(search?: LedgerSearch): Promise<void> {
    return this.search.start(search);
  }

  stopDiscovery(search?: LedgerSearch): void {
    this.search.stop(search);
  }

  retryIfAllowed(): Promise<void> {
    return this.search.retryIfAllowed();
  }

  /** Resolves when the device can be opened, or with null after the timeout. */
  waitForDevice(deviceId: string, timeoutMs = 15_000): Promise<LedgerDeviceInfo | null> {
    return this.search.waitForDevice(deviceId, timeoutMs);
  }

  /** Tries until the device is connected, the attempt is cancelled, or the user denies permission. */
  connect(deviceId: string, options?: LedgerConnectOptions): Promise<Transport> {
    return this.connection.connect(deviceId, options);
  }

  cancelConnect(): void {
    this.connection.cancelConnect();
  }

  disconnect(): Promise<void> {
    return this.connection.disconnect();
  }

  /** Ends the current connection, as only one device can be connected at a time. */
  switchDevice(deviceId: string, options?: LedgerConnectOptions): Promise<Transport> {
    return this.connect(deviceId, options);
  }

  async reconnect(options?: LedgerConnectOptions): Promise<Transport> {
    const { deviceId } = this.connection;
    if (!deviceId) {
      throw new LedgerDeviceNotConnectedError('No Ledger device is currently connected');
    }
    return this.connect(deviceId, { ...options, forceReconnect: true });
  }

  startConnectionHealthMonitoring(interval = HEALTH_CHECK_INTERVAL): void {
    this.healthCheckTimer ??= setInterval(() => void this.checkConnectionHealth(), interval);
  }

  stopConnectionHealthMonitoring(): void {
    clearInterval(this.healthCheckTimer);
    this.healthCheckTimer = undefined;
  }

  checkConnectionHealth(): Promise<void> {
    return this.connection.checkConnectionHealth();
  }

  /** The service can't be used any more after this. */
  async dispose(): Promise<void> {
    this.stopConnectionHealthMonitoring();
    this.search.enable({ ble: false, usb: false });
    this.cancelConnect();
    await this.disconnect();
    this.devices.clear();
    this.events.removeAll();
  }
}

export const ledgerTransportService = LedgerTransportService.getInstance();
