import Toast from 'react-native-toast-message';
import { create } from 'zustand';

import { generalStorage } from '@/platform/storage/generalStorage';
import { updateService } from '@/platform/updates/updateService';
import { validateUpdate } from '@/services/updates/allowList';
import { type Notice, notices } from './updates/notices';

interface UpdateStore {
  /** There is an update that passed the checks, and the app offers it. */
  isUpdateAvailable: boolean;
  updateId?: string;
  isDownloaded: boolean;
  isDownloading: boolean;
  isInstalling: boolean;
  isChecking: boolean;
  dismissedUpdateId?: string;

  loadDismissedUpdateId(): Promise<void>;
  /** Returns whether a valid update was found. Unless `silent`, a toast shows the result. */
  checkForUpdate(options?: { silent?: boolean }): Promise<boolean>;
  /** Offers an update that the update service already knows, if it is on the allow-list. */
  setUpdateAvailable(id: string | undefined, isDownloaded?: boolean): Promise<void>;
  downloadAndInstall(): Promise<void>;
  dismissUpdate(): Promise<void>;
}

export const updateHooks: {
  /** Called when the user starts an installation. Returns a function that tells whether the app may restart now. */
  watchUser?: () => () => boolean;
} = {};

const DISMISSED = '@update/dismissedUpdateId';

const noOffer = { isUpdateAvailable: false, updateId: undefined, isDownloaded: false };

/** Offers and installs updates, but only those that are signed, on the allow-list and not revoked. */
export const useUpdateStore = create<UpdateStore>()((set, get) => {
  async function clearDismissal(): Promise<void> {
    await generalStorage.removeItem(DISMISSED);
    set({ dismissedUpdateId: undefined });
  }

  function withdrawOffer(reason: Notice): Notice {
    set(noOffer);
    return reason;
  }

  /** The reason why the update must not be installed, if there is one. */
  async function findProblem(id: string, skipCache = false): Promise<Notice | undefined> {
    const isValid = await validateUpdate(id, { skipCache });
    if (isValid !== undefined) return isValid ? undefined : notices.rejected;
    console.warn(`Could not validate update ${id} - blocking until validation succeeds`);
    return notices.unverified;
  }

  async function check(): Promise<Notice> {
    const { dismissedUpdateId } = get();
    const update = await updateService.check();
    if (!update) return notices.upToDate;
    const { id } = update;
    if (!id) return notices.withoutId;
    const problem = await findProblem(id);
    if (problem) return id === get().updateId ? withdrawOffer(problem) : problem;
    if (id !== dismissedUpdateId) await clearDismissal();
    set({ isUpdateAvailable: true, updateId: id, isDownloaded: false });
    return notices.available;
  }

  /** Restarts the app with the update, or returns the reason why it was not installed. */
  async function install(): Promise<Notice | undefined> {
    const mayRestart = updateHooks.watchUser?.();
    const { updateId: id, isDownloaded } = get();
    if (!id) return withdrawOffer(notices.rejected);
    set(isDownloaded ? { isInstalling: true } : { isDownloading: true });

    // A downloaded update runs at the next start, whatever we find out afterwards. So the allow-list is checked again
    // first, and then whether the service, which always downloads the newest update, would download this one
    const problem = await findProblem(id, true);
    if (problem) return withdrawOffer(problem);
    let downloadedId = updateService.pendingId();
    if (!isDownloaded) {
      const newest = await updateService.check();
      if (newest && newest.id !== id) return withdrawOffer(notices.rejected);
      const fetched = newest && (await updateService.fetch());
      if (!fetched) return notices.notDownloaded;
      downloadedId = fetched.id;
    }
    if (downloadedId !== id) return withdrawOffer(notices.rejected);

    set({ isDownloading: false, isDownloaded: true, isInstalling: true });
    await clearDismissal();
    if (mayRestart?.() === false) return notices.ready;
    await updateService.reload();
    return undefined;
  }

  return {
    ...noOffer,
    isDownloading: false,
    isInstalling: false,
    isChecking: false,

    async loadDismissedUpdateId() {
      try {
        const dismissedUpdateId = await generalStorage.getItem(DISMISSED);
        if (dismissedUpdateId) set({ dismissedUpdateId });
      } catch (error) {
        console.warn('Failed to load dismissed update ID:', error);
      }
    },

    async checkForUpdate({ silent = false } = {}) {
      set({ isChecking: true });
      const notice = await check().catch((error) => {
        console.warn('Failed to check for updates:', error);
        return notices.checkFailed(error);
      });
      set({ isChecking: false });
      if (!silent) Toast.show(notice);
      return notice === notices.available;
    },

    async setUpdateAvailable(id, isDownloaded = false) {
      if (!id || id === get().dismissedUpdateId) return set(noOffer);
      try {
        if (await validateUpdate(id)) {
          return set({ isUpdateAvailable: true, updateId: id, isDownloaded });
        }
        console.warn(`Update ${id} failed validation - not showing to user`);
      } catch (error) {
        console.warn('Failed to validate update:', error);
      }
      set(noOffer);
    },

    async downloadAndInstall() {
      if (get().isDownloading || get().isInstalling) return;
      const notice = await install().catch((error) => {
        console.warn('Failed to download/install update:', error);
        return notices.installFailed(error);
      });
      if (!notice) return;
      set({ isDownloading: false, isInstalling: false });
      Toast.show(notice);
    },

    async dismissUpdate() {
      const { updateId } = get();
      set({ isUpdateAvailable: false });
      if (!updateId) return;
      try {
        await generalStorage.setItem(DISMISSED, updateId);
        set({ dismissedUpdateId: updateId });
      } catch (error) {
        console.warn('Failed to persist dismissed update ID:', error);
      }
    },
  };
});
