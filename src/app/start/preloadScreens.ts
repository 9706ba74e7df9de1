import { rootScreens } from '@/app/rootScreens';
import { DiscoverScreen, tabScreens } from '@/app/tabs/tabScreens';
import { MainTabNavigator } from './prepareStart';

const whenIdle = () => new Promise((resolve) => requestIdleCallback(resolve));

/**
 * Loads the code of all screens, so that they open at once. Phones run new code slowly, so this loads one screen at a
 * time, and only while the app has nothing else to do.
 */
export async function preloadScreens(): Promise<void> {
  const inStacks = Object.values({ ...tabScreens, ...rootScreens }).map(([, Screen]) => Screen);
  for (const Screen of [MainTabNavigator, ...inStacks, DiscoverScreen]) {
    await whenIdle();
    await Screen.preload().catch(() => {}); // reported when the screen is opened
  }
}
