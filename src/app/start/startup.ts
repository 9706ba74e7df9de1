import type { AccountRecord } from '@/services/model/types';
import { withTimeLimit } from '@/utils/async/withTimeLimit';

interface Notifications {
  initialize(): Promise<void>;
  registerPushToken(): Promise<string | null>;
  subscribeAllAccounts(accounts: AccountRecord[]): Promise<void>;
  cleanup(): void;
}

/** The services that start with the app. */
export interface StartupServices {
  getAppMode(): Promise<'wallet' | 'signer'>;
  initializeNetwork(): Promise<void>;
  readAccounts(): Promise<AccountRecord[]>;
  startLedger(): Promise<void>;
  /** Waits for no link to be routed. Gives the function that stops listening. */
  startLinks(): Promise<() => void>;
  loadNotifications(): Promise<Notifications>;
  /** Waits for no relay or bridge. Gives the function that stops listening. */
  startWalletConnect(): Promise<() => void>;
  /** Shows the requests of dApps from now on, first those that the last run left. */
  openRequestQueue(): Promise<void>;
}

/** A node that never answers must not hold back links, requests and notifications. */
const NETWORK_TIMEOUT = 5_000;

async function logFailure(message: string, work: () => Promise<void>) {
  try {
    await work();
  } catch (error) {
    console.warn(message, error);
  }
}

/** Starts everything in its order and gives the function that stops listening again. */
export function initializeServices(services: StartupServices): () => void {
  let signerMode = false;
  let stopped = false;
  let notifications: Notifications | undefined;
  let stopLinks: (() => void) | undefined;
  let stopWalletConnect: (() => void) | undefined;

  const startNotifications = async () => {
    const loaded = await services.loadNotifications();
    if (stopped) return;
    notifications = loaded;
    await loaded.initialize();
    console.log('Notification service initialized');
    if ((await services.readAccounts()).length === 0) return;
    // Read again: accounts may have gone while the user was being asked
    if (await loaded.registerPushToken())
      await loaded.subscribeAllAccounts(await services.readAccounts());
  };

  const startWalletServices = async () => {
    stopWalletConnect = await services.startWalletConnect();
    if (stopped) return stopWalletConnect();
    // Beside the rest: it may wait for a library, and what follows for an answer of the user
    services.openRequestQueue().catch((error) => {
      console.error('[AppNavigator] Failed to process queued requests:', error);
    });
    stopLinks = await services.startLinks();
    if (stopped) return stopLinks();
    console.log('WalletConnect and DeepLink services initialized');
    // Not waited for: the user may leave the system's question open, and the back end may be slow
    void logFailure('Failed to initialize notification services:', startNotifications);
  };

  const startAll = async () => {
    signerMode = (await services.getAppMode()) === 'signer';
    await withTimeLimit(services.initializeNetwork(), NETWORK_TIMEOUT);
    if (signerMode) {
      console.log(
        '[AppNavigator] Signer mode: skipping network services (WalletConnect, DeepLink, Notifications)',
      );
    } else {
      await startWalletServices();
    }
    if (stopped) return;
    await logFailure('Failed to initialize Ledger transport service:', async () => {
      await services.startLedger();
      console.log('Ledger transport service initialized');
    });
  };

  startAll().catch((error) => console.error('Failed to initialize services:', error));

  return () => {
    stopped = true;
    stopWalletConnect?.();
    stopLinks?.();
    notifications?.cleanup();
  };
}
