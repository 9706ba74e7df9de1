import { createStore, useStore } from 'zustand';
import type { PinTimeout } from '@/services/keyStore/records/records';

export interface AuthState {
  /** Always the opposite of `isAuthenticated`. */
  isLocked: boolean;
  isAuthenticated: boolean;
  /** Also grows when the app was locked and away for more than a minute. */
  lockCount: number;
  /** Changes with each unlock. */
  sessionId: string | null;
  /** The user has enabled biometric unlock, and the device supports it. */
  biometricEnabled: boolean;
  timeoutMinutes: PinTimeout;
  hasPin: boolean;
  /** "unreadable": it could not be read whether a PIN is set. The app stays locked and retries. */
  startCheck: 'running' | 'done' | 'unreadable';
}

/** The state of the `AuthSession`. Empty until there is one, and then `isLocked` is false. */
export const authStore = createStore<Partial<AuthState>>(() => ({}));

/** Whether the lock screen is shown. For code that shows something above it, such as toasts. */
export const isLocked = (): boolean => authStore.getState().isLocked === true;

export const useIsLocked = (): boolean => useStore(authStore, (state) => state.isLocked === true);

/** Calls the listener with the current state, if there is one yet, and after each change. */
export function onUnlockStateChange(listener: (isUnlocked: boolean) => void): () => void {
  const notify = (state: Partial<AuthState>, previous?: Partial<AuthState>) => {
    if (state.isLocked !== previous?.isLocked) listener(!state.isLocked);
  };
  notify(authStore.getState());
  return authStore.subscribe(notify);
}

/**
 * Runs the task now or, if the app is locked, as soon as it is unlocked. For everything that would appear above the lock
 * screen, such as sheets that a link opens.
 */
export const whenUnlocked = (task: () => void): void => runOnce(() => !isLocked(), task);

/** Runs the task once it has been read whether the app starts locked. Then the secure storage can be read. */
export const whenLockIsKnown = (task: () => void): void =>
  runOnce(() => authStore.getState().startCheck === 'done', task);

function runOnce(isTime: () => boolean, task: () => void): void {
  if (isTime()) return task();
  const stop = authStore.subscribe(() => {
    if (!isTime()) return;
    stop();
    task();
  });
}
