import { lazyScreen } from '@/app/lazyScreen';
import { rootScreens } from '@/app/rootScreens';
import { findStartRouteEarly } from './startRoute';

/** The tabs. They are loaded together with the wallet store, which onboarding doesn't need. */
export const MainTabNavigator = lazyScreen(
  'MainTabNavigator',
  async () => {
    const [tabs, { connectWalletStore }] = await Promise.all([
      import('@/app/tabs/MainTabNavigator'),
      import('./connectWalletStore'),
    ]);
    connectWalletStore();
    return tabs;
  },
  { isNavigator: true },
);

/** Called before React renders: finds the first screen and loads its code in the meantime. */
export function prepareStart(): void {
  void rootScreens.Onboarding[1].load(); // small enough to load before we know whether it is needed
  loadFirstScreen().catch(() => {}); // reported when it renders
}

async function loadFirstScreen(): Promise<void> {
  if ((await findStartRouteEarly()) !== 'Main') return;
  const [{ tabScreens }] = await Promise.all([
    import('@/app/tabs/tabScreens'),
    import('@/screens/home/HomeScreen'),
    MainTabNavigator.load(),
  ]);
  await tabScreens.HomeMain[1].load();
}
