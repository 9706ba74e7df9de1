import { createStore, useStore } from 'zustand';
import type { PinTimeout } from '@/services/keyStore/records/records';

export interface AuthState {
  /** Always the opposite of `isAuthenticated`. */
  isLocked: boolean;
  isAuthenticated: boolean;
  /** Tells one unlocked session from the next. */
  sessionId: string | null;
  /** Biometric unlock is switched on, and this device can do it. */
  biometricEnabled: boolean;
  timeoutMinutes: PinTimeout;
  hasPin: boolean;
  /** "unreadable": nobody knows yet whether a PIN is set, so the app stays as it is and looks again. */
  startCheck: 'running' | 'done' | 'unreadable';
}

/** What the auth provider knows. Empty until one runs: without it there is nothing to lock. */
export const authStore = createStore<Partial<AuthState>>(() => ({}));

/** Whether the lock screen is up. For whoever draws above the navigation and has to stay away then. */
export const isLocked = (): boolean => authStore.getState().isLocked === true;

export const useIsLocked = (): boolean => useStore(authStore, (state) => state.isLocked === true);

/** Calls the listener with the present state, if there is one yet, and with every later one. */
export function onUnlockStateChange(listener: (isUnlocked: boolean) => void): () => void {
  const tell = (state: Partial<AuthState>, previous?: Partial<AuthState>) => {
    if (state.isLocked !== previous?.isLocked) listener(!state.isLocked);
  };
  tell(authStore.getState());
  return authStore.subscribe(tell);
}

/**
 * Runs the task now or, while the app is locked, once it is unlocked. For whatever the platform would draw
 * above the lock screen: routes presented as sheets, opened by a link or a request.
 */
export function whenUnlocked(task: () => void): void {
  if (!isLocked()) return task();
  const stop = authStore.subscribe(() => {
    if (isLocked()) return;
    stop();
    task();
  });
}
