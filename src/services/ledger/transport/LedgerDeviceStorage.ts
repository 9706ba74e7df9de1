import { generalStorage } from '@/platform/storage/generalStorage';
import { taskQueue } from '@/utils/async/taskQueue';
import type { LedgerDeviceInfo } from '@/services/ledger/types';
import { parseJson } from '@/utils/json/parseJson';

/** A stored device. */
export type PersistedLedgerDevice = Omit<LedgerDeviceInfo, 'connected' | 'rssi'>;

const STORAGE_KEY = 'zun_wallet_ledger_devices_v1';
const LOAD_FAILURE = 'Failed to load persisted Ledger devices:';

/** Stores the known Ledger devices. Errors are only logged, as lost devices can be found again by a search. */
export class LedgerDeviceStorage {
  /** Changes run one after another, as each reads the list before it writes it. */
  private readonly runExclusive = taskQueue();

  async loadDevices(): Promise<PersistedLedgerDevice[]> {
    try {
      return parse(await generalStorage.getItem(STORAGE_KEY));
    } catch (error) {
      console.error(LOAD_FAILURE, error);
      return [];
    }
  }

  saveDevice({ connected, rssi, ...device }: LedgerDeviceInfo): Promise<void> {
    return this.change('Failed to save Ledger device:', (devices) =>
      devices.some(({ id }) => id === device.id)
        ? devices.map((known) => (known.id === device.id ? device : known))
        : [...devices, device],
    );
  }

  updateLastConnected(id: string): Promise<void> {
    const lastConnected = new Date().toISOString();
    return this.change('Failed to update last connected timestamp:', (devices) =>
      devices.some((device) => device.id === id)
        ? devices.map((device) => (device.id === id ? { ...device, lastConnected } : device))
        : undefined,
    );
  }

  removeDevice(id: string): Promise<void> {
    return this.change('Failed to remove Ledger device:', (devices) =>
      devices.filter((device) => device.id !== id),
    );
  }

  async findDevice(id: string): Promise<PersistedLedgerDevice | null> {
    return (await this.loadDevices()).find((device) => device.id === id) ?? null;
  }

  async clearAll(): Promise<void> {
    await this.runExclusive(() => generalStorage.removeItem(STORAGE_KEY)).catch((error) =>
      console.error('Failed to clear persisted Ledger devices:', error),
    );
  }

  private async change(
    failure: string,
    edit: (devices: PersistedLedgerDevice[]) => PersistedLedgerDevice[] | undefined,
  ): Promise<void> {
    try {
      await this.runExclusive(async () => {
        const edited = edit(parse(await generalStorage.getItem(STORAGE_KEY)));
        if (edited) await generalStorage.setItem(STORAGE_KEY, JSON.stringify(edited));
      });
    } catch (error) {
      console.error(failure, error);
    }
  }
}

/** Skips invalid entries. A damaged list counts as empty, and the next write replaces it. */
function parse(text: string | null): PersistedLedgerDevice[] {
  const devices = parseJson(text || '[]', (list: unknown[]) => list.filter(isDevice));
  if (!devices) console.error(LOAD_FAILURE, 'The list is damaged');
  return devices ?? [];
}

function isDevice(value: unknown): value is PersistedLedgerDevice {
  if (typeof value !== 'object' || value === null) return false;
  const { id, name, type, productId, vendorId, lastSeen, lastConnected } = value as Record<
    string,
    unknown
  >;
  return (
    isFilledText(id) &&
    isFilledText(name) &&
    (type === 'ble' || type === 'usb') &&
    [productId, vendorId].every((it) => it === undefined || Number.isInteger(it)) &&
    isTime(lastSeen) &&
    (!lastConnected || isTime(lastConnected))
  );
}

const isFilledText = (value: unknown) => typeof value === 'string' && value !== '';
const isTime = (value: unknown) => typeof value === 'string' && !Number.isNaN(Date.parse(value));

export const ledgerDeviceStorage = new LedgerDeviceStorage();
