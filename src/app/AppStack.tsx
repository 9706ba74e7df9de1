import { useCallback, useEffect, useState } from 'react';
import { WalletUnreadable } from '@/components/lock/WalletUnreadable';
import { isLocked, whenUnlocked } from '@/stores/auth/lockState';
import { rootScreens } from './rootScreens';
import { ScreenStack } from './ScreenStack';
import { MainTabNavigator } from './start/prepareStart';
import { type StartRoute, readStartRoute } from './start/startRoute';
import { useStatusBarStyle } from './useStatusBarStyle';

type Start = StartRoute | 'checking' | 'unreadable';

/** The root stack. Its first screen depends on the stored wallet. */
export function AppStack() {
  const [start, setStart] = useState<Start>('checking');
  const statusBarStyle = useStatusBarStyle();

  const check = useCallback(async () => {
    setStart('checking');
    try {
      setStart(await readStartRoute());
    } catch (error) {
      // Onboarding must not be shown: it would overwrite the wallet, which still exists
      console.error('Failed to check initial route:', error);
      setStart('unreadable');
    }
  }, []);

  useEffect(() => {
    // eslint-disable-next-line react-hooks/set-state-in-effect -- the first check starts here
    void check();
  }, [check]);

  useEffect(() => {
    // The storage may have been unreadable because the phone was locked. It is readable once the user unlocks the app
    if (start === 'unreadable' && isLocked()) whenUnlocked(check);
  }, [start, check]);

  if (start === 'checking') return null;
  if (start === 'unreadable') return <WalletUnreadable onRetry={check} />;
  return (
    <ScreenStack
      name="root"
      screens={rootScreens}
      first={start}
      main={MainTabNavigator}
      statusBarStyle={statusBarStyle}
    />
  );
}
