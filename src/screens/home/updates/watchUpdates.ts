import { updateService } from '@/platform/updates/updateService';
import { useUpdateStore } from '@/stores/updateStore';

/** Looks for an update once, silently, and offers each that the service has downloaded. */
export function watchUpdates(): () => void {
  if (!updateService.isEnabled) return () => {};
  const { checkForUpdate, setUpdateAvailable } = useUpdateStore.getState();
  let reported: string | undefined;
  const report = () => {
    const id = updateService.pendingId();
    if (id && id !== reported) void setUpdateAvailable(id, true);
    reported = id;
  };
  report();
  void checkForUpdate({ silent: true });
  return updateService.onChange(report);
}
