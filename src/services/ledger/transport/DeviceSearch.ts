import type { LedgerLink, LedgerLinks } from '@/platform/ledger/link';
import { withTimeLimit } from '@/utils/async/withTimeLimit';
import { BluetoothRefusedError, LedgerAccountError } from '@/services/model/errors';
import type { DeviceTable } from './DeviceTable';
import { Discovery } from './Discovery';
import { toReadable } from './transportErrors';
import type {
  LedgerDeviceInfo,
  LedgerPermissions,
  LedgerSearch,
  LedgerEvents,
} from '@/services/ledger/types';
import type { EventHub } from '@/utils/EventHub';

type TransportType = LedgerDeviceInfo['type'];

const TYPES = ['ble', 'usb'] as const;

/** Finds devices over Bluetooth and USB. Errors are emitted as `error` events and never thrown. */
export class DeviceSearch {
  private permissions: LedgerPermissions = {};
  private readonly discoveries: Record<TransportType, Discovery>;

  constructor(
    private readonly links: LedgerLinks,
    private readonly devices: DeviceTable,
    private readonly events: EventHub<LedgerEvents>,
    private readonly onRemoved: (deviceId: string) => void,
  ) {
    const reportFailure = (error: Error) => events.emit('error', error);
    this.discoveries = {
      ble: new Discovery(() => this.startBleDiscovery(), reportFailure),
      usb: new Discovery(() => this.startUsbDiscovery(), reportFailure),
    };
  }

  enable(enabled: Required<LedgerSearch>): void {
    for (const type of TYPES) this.discoveries[type].setEnabled(enabled[type]);
  }

  async start(search: LedgerSearch = {}): Promise<void> {
    await Promise.all(typesOf(search).map((type) => this.discoveries[type].acquire()));
  }

  stop(search: LedgerSearch = {}): void {
    for (const type of typesOf(search)) this.discoveries[type].release();
  }

  /** Call this when the app returns to the foreground, as the user may have granted the permission in the settings. */
  async retryIfAllowed(): Promise<void> {
    if (this.permissions.bluetoothAuthorized !== false) return;
    if (await this.links.ble?.isAuthorised?.()) this.discoveries.ble.retry();
  }

  /** The reason why the search for devices of this type couldn't start, if any. */
  failureOf(type: TransportType): Error | undefined {
    return this.discoveries[type].failure;
  }

  /** Resolves when the device can be opened, or with null after the timeout or when cancelled. */
  async waitForDevice(
    deviceId: string,
    timeoutMs: number,
    cancelled: Promise<void> = new Promise(() => undefined),
  ): Promise<LedgerDeviceInfo | null> {
    const known = this.devices.get(deviceId);
    if (known?.connected) return known;
    const search = { ble: known?.type !== 'usb', usb: known?.type !== 'ble' };
    try {
      await Promise.race([this.start(search), cancelled]);
      const isUsable = known?.type === 'usb' || this.devices.getOpenFunction(deviceId);
      if (isUsable) return this.devices.get(deviceId) ?? null;
      return await this.waitForReport(deviceId, timeoutMs, cancelled);
    } finally {
      this.stop(search);
    }
  }

  private async waitForReport(
    deviceId: string,
    timeoutMs: number,
    cancelled: Promise<void>,
  ): Promise<LedgerDeviceInfo | null> {
    const unsubscribe: (() => void)[] = [];
    const report = new Promise<LedgerDeviceInfo>((resolve) => {
      const onReport = (device: LedgerDeviceInfo) => device.id === deviceId && resolve(device);
      for (const event of ['deviceDiscovered', 'deviceUpdated'] as const)
        unsubscribe.push(this.events.on(event, onReport));
    });
    const seen = await withTimeLimit(Promise.race([report, cancelled]), timeoutMs);
    unsubscribe.forEach((stop) => stop());
    return seen ?? null;
  }

  private async startBleDiscovery(): Promise<() => void> {
    const link = this.links.ble;
    if (!link) return () => undefined;
    const bluetoothAuthorized = await this.askPermission(link);
    this.updatePermissions({ bluetoothAuthorized });
    if (!bluetoothAuthorized) {
      throw new BluetoothRefusedError('Bluetooth permissions are required for Ledger discovery');
    }
    if (!(await isSupported(link))) {
      throw new LedgerAccountError('Bluetooth transport is not supported on this device');
    }
    return this.watch('ble', link);
  }

  private async startUsbDiscovery(): Promise<() => void> {
    const link = this.links.usb;
    if (!link) return () => undefined;
    const usbAuthorized = await isSupported(link);
    this.updatePermissions({ usbAuthorized });
    if (!usbAuthorized) {
      throw new LedgerAccountError('USB transport is not supported on this device');
    }
    return this.watch('usb', link);
  }

  private async askPermission(link: LedgerLink): Promise<boolean> {
    try {
      return (await link.authorise?.()) ?? true;
    } catch (error) {
      this.events.emit('error', toReadable(error));
      return false;
    }
  }

  private updatePermissions(changes: LedgerPermissions): void {
    this.permissions = { ...this.permissions, ...changes };
    this.events.emit('permissions', this.permissions);
  }

  private watch(type: TransportType, link: LedgerLink): () => void {
    return link.watch({
      next: (report) => {
        if (report.type === 'remove') this.onRemoved(report.id);
        this.devices.report(type, report);
      },
      error: (failure) => this.events.emit('error', toReadable(failure)),
      complete: () => this.discoveries[type].handleEnd(),
    });
  }
}

const isSupported = (link: LedgerLink) => link.isSupported().catch(() => false);

const typesOf = (search: LedgerSearch) => TYPES.filter((type) => search[type] ?? true);
