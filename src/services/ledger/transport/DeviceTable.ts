import type Transport from '@ledgerhq/hw-transport';

import type { LedgerDiscoveryEvent, DiscoveredLedger } from '@/platform/ledger/link';
import type { LedgerDeviceStorage } from './LedgerDeviceStorage';
import type { LedgerDeviceInfo, LedgerEvents } from '@/services/ledger/types';
import type { EventHub } from '@/utils/EventHub';

interface Entry {
  info: Omit<LedgerDeviceInfo, 'connected'>;
  /** Set only for devices that a search has found since the app started. */
  open?: () => Promise<Transport>;
}

const SAVE_THROTTLE_MS = 1_000;

/** All Ledger devices that are stored or were found by a search. */
export class DeviceTable {
  private readonly entries = new Map<string, Entry>();
  private readonly saveThrottleTimers = new Map<string, ReturnType<typeof setTimeout>>();
  private lastLoad?: Promise<void>;
  /** The device of the open connection. */
  connectedId: string | null = null;

  constructor(
    private readonly events: EventHub<LedgerEvents>,
    private readonly storage: LedgerDeviceStorage,
  ) {}

  /** In the order in which they were first found. */
  list(): LedgerDeviceInfo[] {
    return [...this.entries.keys()].map((id) => this.get(id)!);
  }

  get(id: string): LedgerDeviceInfo | undefined {
    const info = this.entries.get(id)?.info;
    return info && { ...info, connected: id === this.connectedId };
  }

  getOpenFunction(id: string): Entry['open'] {
    return this.entries.get(id)?.open;
  }

  loadPersistedDevices(): Promise<void> {
    return (this.lastLoad = this.load());
  }

  /** Loads the stored devices, unless that has already been done. */
  loadOnce(): Promise<void> {
    return this.lastLoad ?? this.loadPersistedDevices();
  }

  private async load(): Promise<void> {
    for (const device of await this.storage.loadDevices()) {
      // Don't replace devices that a search has found: their data is newer, and they can be opened
      if (!this.getOpenFunction(device.id)) this.entries.set(device.id, { info: device });
      this.events.emit('deviceDiscovered', this.get(device.id)!);
    }
  }

  /** Updates the table according to an event of a search. */
  report(type: LedgerDeviceInfo['type'], report: LedgerDiscoveryEvent): void {
    if (report.type === 'remove') return this.remove(report.id);
    const { id } = report.device;
    this.entries.set(id, {
      info: { ...describe(type, report.device), lastConnected: this.get(id)?.lastConnected },
      open: report.device.open,
    });
    if (report.type === 'update') return this.events.emit('deviceUpdated', this.get(id)!);
    this.events.emit('deviceDiscovered', this.get(id)!);
    this.save(id);
  }

  private remove(id: string): void {
    this.entries.delete(id);
    this.events.emit('deviceRemoved', { id });
  }

  markDeviceConnected(id: string): void {
    this.connectedId = id;
    const entry = this.entries.get(id);
    if (!entry) return;
    entry.info = { ...entry.info, lastConnected: new Date().toISOString() };
    this.events.emit('connected', this.get(id)!);
    this.save(id);
    void this.storage.updateLastConnected(id);
  }

  markDeviceDisconnected(id: string): void {
    if (this.connectedId === id) this.connectedId = null;
    this.events.emit('disconnected', this.get(id) ?? { id });
  }

  /** Debounced, as devices can be reported many times a second. */
  private save(id: string): void {
    const device = this.get(id)!;
    clearTimeout(this.saveThrottleTimers.get(id));
    const timer = setTimeout(() => {
      this.saveThrottleTimers.delete(id);
      void this.storage.saveDevice(device);
    }, SAVE_THROTTLE_MS);
    this.saveThrottleTimers.set(id, timer);
  }

  clear(): void {
    for (const timer of this.saveThrottleTimers.values()) clearTimeout(timer);
    this.saveThrottleTimers.clear();
    this.entries.clear();
  }
}

const describe = (
  type: LedgerDeviceInfo['type'],
  { id, name, modelId, rssi, vendorId, productId }: DiscoveredLedger,
): Entry['info'] => ({
  id,
  name: name || (type === 'ble' ? 'Ledger Nano' : 'Ledger USB'),
  type,
  modelId,
  rssi,
  vendorId,
  productId,
  lastSeen: new Date().toISOString(),
});
