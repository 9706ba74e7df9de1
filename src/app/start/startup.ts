import type { AccountRecord } from '@/services/model/types';
import { withTimeLimit } from '@/utils/async/withTimeLimit';

interface Notifications {
  initialize(): Promise<void>;
  areNotificationsEnabled(): Promise<boolean>;
  registerPushToken(): Promise<string | null>;
  subscribeAllAccounts(accounts: AccountRecord[]): Promise<void>;
}

/** The services that are started with the app. */
export interface StartupServices {
  getAppMode(): Promise<'wallet' | 'signer'>;
  initializeNetwork(): Promise<void>;
  readAccounts(): Promise<AccountRecord[]>;
  startLedger(): Promise<void>;
  /** Does not wait until a link is routed. */
  startLinks(): Promise<void>;
  loadNotifications(): Promise<Notifications>;
  /** Resolves when the app is unlocked, and the user isn't in the middle of something. */
  whenInterruptible(): Promise<unknown>;
  /** Does not wait for a connection. */
  startWalletConnect(): Promise<void>;
  /** Starts showing requests of dApps, beginning with those left from the last run. */
  openRequestQueue(): Promise<void>;
}

/** In ms. A node that doesn't respond must not delay the other services longer. */
const NETWORK_TIMEOUT = 5_000;

async function logFailure(message: string, work: () => Promise<void>) {
  try {
    await work();
  } catch (error) {
    console.warn(message, error);
  }
}

/** Starts the services in order. They run as long as the app's JavaScript. */
export function initializeServices(services: StartupServices): void {
  const startNotifications = async () => {
    const notifications = await services.loadNotifications();
    await notifications.initialize();
    console.log('Notification service initialized');
    if ((await services.readAccounts()).length === 0) return;
    // Otherwise the system may ask above a PIN entry, which clears typed digits and closes the biometric prompt
    if (!(await notifications.areNotificationsEnabled())) await services.whenInterruptible();
    // Read again: accounts may have been deleted while the permission prompt was open
    if (await notifications.registerPushToken())
      await notifications.subscribeAllAccounts(await services.readAccounts());
  };

  const startWalletServices = async () => {
    await services.startWalletConnect();
    // Not awaited, as it may wait for a library to load
    services.openRequestQueue().catch((error) => {
      console.error('[AppNavigator] Failed to process queued requests:', error);
    });
    await services.startLinks();
    console.log('WalletConnect and DeepLink services initialized');
    // Not awaited, as it waits for the permission prompt and the back end
    void logFailure('Failed to initialize notification services:', startNotifications);
  };

  const startAll = async () => {
    const signerMode = (await services.getAppMode()) === 'signer';
    await withTimeLimit(services.initializeNetwork(), NETWORK_TIMEOUT);
    if (signerMode) {
      console.log(
        '[AppNavigator] Signer mode: skipping network services (WalletConnect, DeepLink, Notifications)',
      );
    } else {
      await startWalletServices();
    }
    await logFailure('Failed to initialize Ledger transport service:', async () => {
      await services.startLedger();
      console.log('Ledger transport service initialized');
    });
  };

  startAll().catch((error) => console.error('Failed to initialize services:', error));
}
