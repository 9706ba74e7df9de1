import { createStore, useStore } from 'zustand';
import { dialogQueue } from '@/platform/dialogs/dialogQueue';

/** Undefined until an auth provider runs: without one there is nothing to lock. */
const unlockState = createStore<{ isUnlocked?: boolean }>(() => ({}));

/** Whether the lock screen is up. For whoever draws above the navigation and has to stay away then. */
export const isLocked = (): boolean => unlockState.getState().isUnlocked === false;

export const useIsLocked = (): boolean =>
  useStore(unlockState, ({ isUnlocked }) => isUnlocked === false);

/** Calls the listener with the present state, if there is one yet, and with every later one. */
export function onUnlockStateChange(listener: (isUnlocked: boolean) => void): () => void {
  const tell = ({ isUnlocked }: { isUnlocked?: boolean }) => {
    if (isUnlocked !== undefined) listener(isUnlocked);
  };
  tell(unlockState.getState());
  return unlockState.subscribe(tell);
}

/**
 * Runs the task now or, while the app is locked, once it is unlocked. For whatever the platform would draw
 * above the lock screen: routes presented as sheets, opened by a link or a request.
 */
export function whenUnlocked(task: () => void): void {
  if (!isLocked()) return task();
  const stop = unlockState.subscribe(() => {
    if (isLocked()) return;
    stop();
    task();
  });
}

/** For the auth provider alone. */
export function reportUnlockState(isUnlocked: boolean): void {
  dialogQueue.lock(!isUnlocked);
  unlockState.setState({ isUnlocked });
}
