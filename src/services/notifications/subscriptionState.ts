import { appStorage } from '@/platform/storage/appStorage';
import { parseJson } from '@/utils/json/parseJson';

const DISABLED_KEY = '@zun_wallet/notifications_disabled';
const HAS_ROWS_KEY = '@zun_wallet/has_push_rows';

/** On the back end an account that was switched off looks like one that was never subscribed. */
export const disabledAccounts = {
  read: async (): Promise<string[]> =>
    parseJson(await appStorage.getItem(DISABLED_KEY), (list: string[]) => [...list]) ?? [],

  async add(address: string): Promise<void> {
    const addresses = new Set(await disabledAccounts.read()).add(address);
    await appStorage.setItem(DISABLED_KEY, JSON.stringify([...addresses]));
  },

  async keep(isKept: (address: string) => boolean): Promise<void> {
    const all = await disabledAccounts.read();
    const kept = all.filter(isKept);
    if (kept.length < all.length) await appStorage.setItem(DISABLED_KEY, JSON.stringify(kept));
  },
};

/**
 * Whether the back end may hold anything of this device. It names no account and outlives a reset, so
 * that what could not be deleted then is deleted later.
 */
export const mayHaveBackendRows = {
  read: async () => (await appStorage.getItem(HAS_ROWS_KEY)) !== null,
  set: () => appStorage.setItem(HAS_ROWS_KEY, 'true'),
  clear: () => appStorage.removeItem(HAS_ROWS_KEY),
};
