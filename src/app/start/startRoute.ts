import { readWallet } from '@/services/accounts/record/walletRecord';
import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import { hasOwnKey } from '@/services/model/ownAccount';

export type StartRoute = 'Main' | 'Onboarding' | 'SecuritySetup';

let preloadedRoute: Promise<StartRoute> | undefined;

/** Called before React renders: finds the first screen and loads its code in the meantime. */
export function prepareStart(): void {
  void import('@/screens/onboarding/OnboardingScreen'); // small enough to load before we know whether it is needed
  preloadedRoute = findStartRoute();
  // The error is reported by `readStartRoute`
  loadFirstScreen(preloadedRoute).catch(() => {});
}

/** The first screen. Rejects when the wallet can't be read. */
export function readStartRoute(): Promise<StartRoute> {
  const route = preloadedRoute ?? findStartRoute();
  preloadedRoute = undefined;
  return route;
}

/** Loads the tabs and the wallet store, which onboarding doesn't need. */
export async function loadMain() {
  const [tabs, { connectWalletStore }] = await Promise.all([
    import('@/app/tabs/MainTabNavigator'),
    import('./connectWalletStore'),
  ]);
  connectWalletStore();
  return tabs;
}

async function loadFirstScreen(route: Promise<StartRoute>): Promise<void> {
  if ((await route) === 'Main') {
    await Promise.all([loadMain(), import('@/screens/home/HomeScreen')]);
  }
}

async function findStartRoute(): Promise<StartRoute> {
  const wallet = await readWallet();
  if (!wallet?.accounts.length) return 'Onboarding';
  if (!wallet.accounts.some(hasOwnKey)) return 'Main';
  // If it can't be read whether there is a PIN, the lock screen reports that
  return (await AccountSecureStorage.hasPin().catch(() => true)) ? 'Main' : 'SecuritySetup';
}
