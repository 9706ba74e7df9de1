import { updateService } from '@/platform/updates/updateService';
import { getAppModeEarly } from '@/stores/remoteSignerStore';
import { useUpdateStore } from '@/stores/updateStore';

/**
 * Looks for an update once, silently, and offers each that the service has downloaded. No screen has a part in
 * this: the update may be what mends the screen. A signer phone stays offline.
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
