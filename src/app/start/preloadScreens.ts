import { rootScreens } from '@/app/rootScreens';
import { tabScreens } from '@/app/tabs/tabScreens';

const whenIdle = () => new Promise((resolve) => requestIdleCallback(resolve));

/**
 * Loads the code of all screens, so that they open at once. Phones run new code slowly, so this loads one screen at a
 * time, and only while the app has nothing else to do.
 */
export async function preloadScreens(): Promise<void> {
  for (const [, Screen] of Object.values({ ...tabScreens, ...rootScreens })) {
    await whenIdle();
    await Screen.preload().catch(() => {}); // reported when the screen is opened
  }
}
