import {
  type ReactNode,
  createContext,
  useContext,
  useLayoutEffect,
  useMemo,
  useState,
} from 'react';
import { AppState } from 'react-native';
import { useStore } from 'zustand';
import { AuthSession } from './AuthSession';
import type { AuthState } from './lockState';

export type { AuthState } from './lockState';

export type AuthContextValue = { authState: AuthState } & Pick<
  AuthSession,
  | 'unlock'
  | 'unlockWithBiometrics'
  | 'lock'
  | 'updateActivity'
  | 'setupPin'
  | 'enableBiometrics'
  | 'recheckAuthState'
  | 'updateTimeoutSetting'
>;

const SessionContext = createContext<AuthSession | null>(null);

/** Provides the lock state to `useAuth`. `AuthGuard` shows the lock screen. */
export function AuthProvider({ children }: { children: ReactNode }) {
  const [session, setSession] = useState<AuthSession>();

  // Not while React renders, as a new session changes the lock state, which others already show
  useLayoutEffect(() => {
    const created = new AuthSession();
    const stop = created.start();
    const subscription = AppState.addEventListener('change', (next) =>
      created.appStateChanged(next),
    );
    // eslint-disable-next-line react-hooks/set-state-in-effect -- the session starts here
    setSession(created);
    return () => {
      subscription.remove();
      stop();
    };
  }, []);

  return session && <SessionContext value={session}>{children}</SessionContext>;
}

export function useAuth(): AuthContextValue {
  const session = useContext(SessionContext);
  if (!session) throw new Error('useAuth must be used within an AuthProvider');
  const authState = useStore(session.store);

  return useMemo(() => {
    const { unlock, unlockWithBiometrics, lock, updateActivity } = session;
    const { setupPin, enableBiometrics, recheckAuthState, updateTimeoutSetting } = session;
    return {
      authState,
      unlock,
      unlockWithBiometrics,
      lock,
      updateActivity,
      setupPin,
      enableBiometrics,
      recheckAuthState,
      updateTimeoutSetting,
    };
  }, [session, authState]);
}
