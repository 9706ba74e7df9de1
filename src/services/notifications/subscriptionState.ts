import { secureStorage } from '@/platform/adapters';
import { generalStorage } from '@/platform/storage/generalStorage';
import { parseJson } from '@/utils/json/parseJson';

const DISABLED_KEY = '@zun_wallet/notifications_disabled';
const HAS_ROWS_KEY = '@zun_wallet/has_push_rows';
const ROWS_DEVICE_ID_KEY = 'zun_push_rows_device_id';

/** Stored here because the back end can't tell an account that was switched off from one that was never subscribed. */
export const disabledAccounts = {
  read: async (): Promise<string[]> =>
    parseJson(await generalStorage.getItem(DISABLED_KEY), (list: string[]) => [...list]) ?? [],

  async add(address: string): Promise<void> {
    const addresses = new Set(await disabledAccounts.read()).add(address);
    await generalStorage.setItem(DISABLED_KEY, JSON.stringify([...addresses]));
  },

  async keep(isKept: (address: string) => boolean): Promise<void> {
    const all = await disabledAccounts.read();
    const kept = all.filter(isKept);
    if (kept.length < all.length) await generalStorage.setItem(DISABLED_KEY, JSON.stringify(kept));
  },
};

/**
 * Whether the back end may have rows of this device, and the device id that they have. Both outlive a reset, which
 * replaces the device id, so that rows which could not be deleted during the reset are deleted later.
 */
export const backendRows = {
  mayExist: async () => (await generalStorage.getItem(HAS_ROWS_KEY)) !== null,
  readDeviceId: () => secureStorage.getItem(ROWS_DEVICE_ID_KEY),
  async set(deviceId: string): Promise<void> {
    await secureStorage.setItem(ROWS_DEVICE_ID_KEY, deviceId);
    await generalStorage.setItem(HAS_ROWS_KEY, 'true');
  },
  async clear(): Promise<void> {
    await generalStorage.removeItem(HAS_ROWS_KEY);
    await secureStorage.deleteItem(ROWS_DEVICE_ID_KEY);
  },
};
