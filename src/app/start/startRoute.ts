import { needsPin } from '@/services/accounts/pinSetup';
import { readWallet } from '@/services/accounts/record/walletRecord';
import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import { whenLockIsKnown } from '@/stores/auth/lockState';
import { nextFrame } from '@/utils/async/nextFrame';

export type StartRoute = 'Main' | 'Onboarding' | 'SecuritySetup';

let earlyRoute: Promise<StartRoute> | undefined;

/**
 * Called before React renders, so that the first `readStartRoute` doesn't have to wait. Both resolve to "Main" only once the
 * lock screen is shown: phones need long to load the home screen, and show nothing new meanwhile.
 */
export const findStartRouteEarly = (): Promise<StartRoute> =>
  (earlyRoute = findStartRoute().then(afterLockScreen));

async function afterLockScreen(route: StartRoute): Promise<StartRoute> {
  if (route === 'Main') {
    await new Promise<void>(whenLockIsKnown);
    await nextFrame();
  }
  return route;
}

/** The first screen. Rejects when the wallet can't be read. */
export function readStartRoute(): Promise<StartRoute> {
  const route = earlyRoute ?? findStartRoute();
  earlyRoute = undefined;
  return route;
}

async function findStartRoute(): Promise<StartRoute> {
  const wallet = await readWallet();
  if (!wallet?.accounts.length) return 'Onboarding';
  // If it can't be read whether there is a PIN, the lock screen reports that
  if (await AccountSecureStorage.hasPin().catch(() => true)) return 'Main';
  return (await needsPin(wallet)) ? 'SecuritySetup' : 'Main';
}
