import Toast from 'react-native-toast-message';
import { create } from 'zustand';

import { appStorage } from '@/platform/storage/appStorage';
import { updateService } from '@/platform/updates/updateService';
import { validateUpdate } from '@/services/updates/allowList';
import { type Notice, notices } from './updates/notices';

interface UpdateStore {
  /** An update that passed the checks is offered. */
  isUpdateAvailable: boolean;
  updateId?: string;
  isDownloaded: boolean;
  isDownloading: boolean;
  isInstalling: boolean;
  isChecking: boolean;
  dismissedUpdateId?: string;

  loadDismissedUpdateId(): Promise<void>;
  /** Whether a valid update was found. Unless it is silent, a toast tells how it ended. */
  checkForUpdate(options?: { silent?: boolean }): Promise<boolean>;
  /** Offers an update that the service holds already, if the allow-list admits it. */
  setUpdateAvailable(id: string | undefined, isDownloaded?: boolean): Promise<void>;
  downloadAndInstall(): Promise<void>;
  dismissUpdate(): Promise<void>;
}

const DISMISSED = '@update/dismissedUpdateId';

const noOffer = { isUpdateAvailable: false, updateId: undefined, isDownloaded: false };

/** Which update may be offered and installed: one that is signed, listed and not revoked. */
export const useUpdateStore = create<UpdateStore>()((set, get) => {
  async function forgetDismissal(): Promise<void> {
    await appStorage.removeItem(DISMISSED);
    set({ dismissedUpdateId: undefined });
  }

  function withdraw(why: Notice): Notice {
    set(noOffer);
    return why;
  }

  /** What speaks against the update, if anything does. */
  async function objectionTo(id: string, skipCache = false): Promise<Notice | undefined> {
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
    const objection = await objectionTo(id);
    if (objection) return id === get().updateId ? withdraw(objection) : objection;
    if (id !== dismissedUpdateId) await forgetDismissal();
    set({ isUpdateAvailable: true, updateId: id, isDownloaded: false });
    return notices.available;
  }

  /** Ends in the restart, or in the reason why there is none. */
  async function install(): Promise<Notice | undefined> {
    const { updateId: id, isDownloaded } = get();
    if (!id) return withdraw(notices.rejected);
    set(isDownloaded ? { isInstalling: true } : { isDownloading: true });

    // What was fetched runs at the next start, whatever is found out afterwards. So the list is asked again,
    // and last of all the service, which downloads its newest update and not the one that we name
    const objection = await objectionTo(id, true);
    if (objection) return withdraw(objection);
    let held = updateService.pendingId();
    if (!isDownloaded) {
      const newest = await updateService.check();
      if (newest && newest.id !== id) return withdraw(notices.rejected);
      const fetched = newest && (await updateService.fetch());
      if (!fetched) return notices.notDownloaded;
      held = fetched.id;
    }
    if (held !== id) return withdraw(notices.rejected);

    set({ isDownloading: false, isDownloaded: true, isInstalling: true });
    await forgetDismissal();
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
        const dismissedUpdateId = await appStorage.getItem(DISMISSED);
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
        await appStorage.setItem(DISMISSED, updateId);
        set({ dismissedUpdateId: updateId });
      } catch (error) {
        console.warn('Failed to persist dismissed update ID:', error);
      }
    },
  };
});
