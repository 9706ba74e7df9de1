import { readWallet } from '@/services/accounts/record/walletRecord';
import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import { hasOwnKey } from '@/services/model/ownAccount';

export type StartRoute = 'Main' | 'Onboarding' | 'SecuritySetup';

let preloadedRoute: Promise<StartRoute> | undefined;

/** Reads the wallet and loads the first screen's code while React still sets itself up. */
export function prepareStart(): void {
  void import('@/screens/onboarding/OnboardingScreen'); // small, and the answer comes too late to wait for
  preloadedRoute = findStartRoute();
  // Whoever asks for the route hears of a failure
  loadFirstScreen(preloadedRoute).catch(() => {});
}

/** Where the app opens. Rejects when the wallet can't be read, which is not the same as having none. */
export function readStartRoute(): Promise<StartRoute> {
  const route = preloadedRoute ?? findStartRoute();
  preloadedRoute = undefined;
  return route;
}

/** The tabs, and with them the wallet store, which nothing before them needs. */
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
  // A PIN that can't be read is the lock's to tell of
  return (await AccountSecureStorage.hasPin().catch(() => true)) ? 'Main' : 'SecuritySetup';
}
