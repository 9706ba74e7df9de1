import { type ReactNode, createContext, useContext, useEffect, useMemo, useState } from 'react';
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
  const [session] = useState(() => new AuthSession());

  useEffect(() => {
    const stop = session.start();
    const subscription = AppState.addEventListener('change', (next) =>
      session.appStateChanged(next),
    );
    return () => {
      subscription.remove();
      stop();
    };
  }, [session]);

  return <SessionContext value={session}>{children}</SessionContext>;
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
