import type { Setting } from '@/platform/storage/setting';
import { changeWallet, readWallet } from '@/services/accounts/record/walletRecord';
import type { AppMode } from '@/services/signer/types';

/**
 * A restore first stores the mode in the wallet record, so that it changes together with the accounts: keys that are
 * meant to stay offline must not go online if the app is killed. Until the setting is stored, that mode applies.
 */
export const withRestoredMode = (stored: Setting<AppMode>): Setting<AppMode> => ({
  ...stored,
  async load() {
    const wallet = await readWallet().catch(() => null);
    return wallet?.restoredMode ?? stored.load();
  },
  async save(mode) {
    await stored.save(mode);
    await forgetRestoredMode();
  },
});

/** Call this once the setting is stored. */
export const forgetRestoredMode = (): Promise<void> =>
  changeWallet(async (wallet, store) => {
    if (wallet?.restoredMode) await store({ ...wallet, restoredMode: undefined });
  });
