import { createStore, useStore } from 'zustand';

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

/** For the auth provider alone. */
export const reportUnlockState = (isUnlocked: boolean): void =>
  unlockState.setState({ isUnlocked });
