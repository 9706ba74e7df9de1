import { useEffect } from 'react';
import { useAuth } from '../stores/AuthProvider';
import { endpoints } from '../platform/environment';
import type { Navigation } from './startup';

const developerPin = '123456';

/**
 * Opens a screen by its address while developing: ?open=Home/Send fills an empty browser with the
 * devnet's first person, unlocks, and goes there. Released builds don't contain it.
 */
export function DeveloperDoor({ navigation }: { navigation: Navigation }) {
  const { unlock, setupPin, recheckAuthState } = useAuth();

  useEffect(() => {
    const wanted = new URLSearchParams(globalThis.location?.search).get('open');
    if (!wanted) return;

    const open = async () => {
      const { MultiAccountWalletService } =
        await import('../services/accounts/MultiAccountWalletService');
      const wallet = await MultiAccountWalletService.getCurrentWallet();
      if (!wallet?.accounts.length) {
        const devnet = new URL(endpoints.zunAlgod).origin;
        const { people } = await (await fetch(devnet)).json();
        await setupPin(developerPin);
        const { name, mnemonic } = people[0];
        await MultiAccountWalletService.importStandardAccount({ mnemonic, label: name });
        globalThis.location.reload();
        return;
      }
      await recheckAuthState();
      await unlock(developerPin);
      while (!navigation.isReady()) await new Promise((resolve) => setTimeout(resolve, 50));
      const [tab = 'Home', screen] = wanted.split('/');
      if (['Home', 'Discover', 'Settings'].includes(tab)) {
        const params = screen && { screen, initial: false };
        navigation.navigate('Main', { screen: tab, params });
      } else navigation.navigate(tab);
    };
    open().catch((error) => console.error('The screen could not be opened:', error));
    // eslint-disable-next-line react-hooks/exhaustive-deps -- once, when the app opens
  }, []);

  return null;
}
