import type { Setting } from '@/platform/storage/setting';
import { changeWallet, readWallet } from '@/services/accounts/record/walletRecord';
import type { AppMode } from '@/services/signer/types';

/**
 * A restore first stores the mode in the wallet record, so that it changes together with the accounts: keys that are
 * meant to stay offline must not go online if the app is killed. The next `load` moves it to the setting.
 */
export function withRestoredMode(stored: Setting<AppMode>): Setting<AppMode> {
  async function save(mode: AppMode): Promise<void> {
    await stored.save(mode);
    await changeWallet(async (wallet, store) => {
      if (wallet?.restoredMode) await store({ ...wallet, restoredMode: undefined });
    });
  }
  async function load(): Promise<AppMode | undefined> {
    const wallet = await readWallet().catch(() => null);
    if (!wallet?.restoredMode) return stored.load();
    await save(wallet.restoredMode).catch((error) =>
      console.warn('Failed to store the mode of the restored wallet:', error),
    );
    return wallet.restoredMode;
  }
  return { ...stored, load, save };
}
