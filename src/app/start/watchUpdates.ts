import { updateService } from '@/platform/updates/updateService';
import { getAppModeEarly } from '@/stores/remoteSignerStore';
import { useUpdateStore } from '@/stores/updateStore';

/**
 * Checks for an update once, and offers each update that the service has downloaded. This doesn't depend on any screen,
 * as the update may fix a broken one. Does nothing in signer mode, which is offline.
 */
export async function watchUpdates(): Promise<void> {
  if (!updateService.isEnabled || (await getAppModeEarly()) === 'signer') return;
  const { loadDismissedUpdateId, checkForUpdate, setUpdateAvailable } = useUpdateStore.getState();
  await loadDismissedUpdateId();
  let offeredId: string | undefined;
  const offerDownloaded = () => {
    const id = updateService.pendingId();
    if (id && id !== offeredId) void setUpdateAvailable(id, true);
    offeredId = id;
  };
  offerDownloaded();
  void checkForUpdate({ silent: true });
  updateService.onChange(offerDownloaded);
}
