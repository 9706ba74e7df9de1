import { onNewScreen } from '@/app/navigationRef';
import { isDoNotDisturb } from '@/components/hooks/useDoNotDisturb';
import { isPhraseAtRisk } from '@/screens/onboarding/create/useConfirmPhraseLoss';
import { updateService } from '@/platform/updates/updateService';
import { getAppModeEarly } from '@/stores/remoteSignerStore';
import { updateHooks, useUpdateStore } from '@/stores/updateStore';

let moves = 0;

/**
 * A restart would lose a form or a recovery phrase that is being written down. So the user must not have opened anything
 * since the installation was started.
 */
function watchUser(): () => boolean {
  const movesBefore = moves;
  return () => moves === movesBefore && !isDoNotDisturb() && !isPhraseAtRisk();
}

/**
 * Checks for an update once, and offers each update that the service has downloaded. This doesn't depend on any screen,
 * as the update may fix a broken one. Does nothing in signer mode, which is offline.
 */
export async function watchUpdates(): Promise<void> {
  if (!updateService.isEnabled || (await getAppModeEarly()) === 'signer') return;
  onNewScreen(() => (moves += 1));
  updateHooks.watchUser = watchUser;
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
