import type { AccountRecord } from '@/services/model/types';
import type {
  QueuedTransactionRequest,
  WalletConnectRequestEvent,
} from '@/services/walletconnect/types';
import { withTimeLimit } from '@/utils/async/withTimeLimit';

/** What the start-up needs of the navigation container. */
export interface Navigation {
  isReady(): boolean;
  canGoBack(): boolean;
  goBack(): void;
  currentRoute(): string | undefined;
  navigate(name: string, params?: object): void;
}

type Handler = (payload: never) => void;

interface WalletConnect {
  initialize(): Promise<void>;
  on(event: string, handler: Handler): void;
  off(event: string, handler: Handler): void;
  /** Requests that reached the client before anybody listened. */
  pendingRequests(): WalletConnectRequestEvent[];
}

interface RequestQueue {
  setProcessing(processing: boolean): Promise<void>;
  isEmpty(): Promise<boolean>;
  peek(): Promise<QueuedTransactionRequest | null>;
  dequeue(): Promise<QueuedTransactionRequest | null>;
  enqueue(request: WalletConnectRequestEvent): Promise<void>;
}

interface Notifications {
  initialize(): Promise<void>;
  registerPushToken(): Promise<string | null>;
  subscribeAllAccounts(accounts: AccountRecord[]): Promise<void>;
  cleanup(): void;
}

/** The services that start with the app. One that this build doesn't have is left out. */
export interface StartupServices {
  getAppMode(): Promise<'wallet' | 'signer'>;
  initializeNetwork(): Promise<void>;
  readAccounts(): Promise<AccountRecord[]>;
  startLedger?(): Promise<void>;
  links?: { setNavigation(navigation: Navigation): void; initialize(): Promise<void> };
  loadNotifications(): Promise<Notifications>;
  walletConnect?: WalletConnect;
  requestQueue?: RequestQueue;
}

/** A node that never answers must not hold back links, requests and notifications. */
const networkTimeLimit = 5_000;
const requestRoute = 'WalletConnectTransactionRequest';

async function guarded(message: string, work: () => Promise<void>, log = console.warn) {
  try {
    await work();
  } catch (error) {
    log(message, error);
  }
}

/** Starts everything in its order and gives the function that stops listening again. */
export function initializeServices(services: StartupServices, navigation: Navigation): () => void {
  const { walletConnect, requestQueue, links } = services;
  let signerMode = false;
  let stopped = false;
  let notifications: Notifications | undefined;
  let listening = false;

  const onProposal = (proposal: object) => {
    try {
      if (!navigation.isReady()) return;
      if (navigation.canGoBack()) navigation.goBack();
      navigation.navigate('WalletConnectSessionProposal', { proposal });
    } catch (error) {
      console.error('Failed to navigate to WalletConnectSessionProposal:', error);
    }
  };

  const onRequest = async ({ id, topic, params }: WalletConnectRequestEvent) => {
    try {
      if (!navigation.isReady()) return;
      if (navigation.currentRoute() === requestRoute) {
        console.log('[AppNavigator] Currently on transaction screen, enqueueing request');
        await requestQueue?.enqueue({ id, topic, params });
      } else {
        navigation.navigate(requestRoute, { requestEvent: { id, topic, params } });
      }
    } catch (error) {
      console.error('Failed to handle WalletConnect transaction request:', error);
    }
  };

  const replayQueue = async (queue: RequestQueue) => {
    await queue.setProcessing(false);
    await guarded(
      '[AppNavigator] Failed to process queued requests:',
      async () => {
        if (await queue.isEmpty()) return;
        console.log('[AppNavigator] Processing queued transaction requests on startup');
        const request = await queue.peek();
        if (!request || !navigation.isReady()) return;
        await queue.dequeue();
        navigation.navigate(requestRoute, { requestEvent: request, version: request.version });
      },
      console.error,
    );
  };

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
    if (walletConnect) {
      await walletConnect.initialize();
      if (stopped) return;
      walletConnect.on('session_proposal', onProposal as Handler);
      walletConnect.on('session_request', onRequest as Handler);
      listening = true;
      // The commonest way in: another app woke this one with a request already on its way
      for (const request of walletConnect.pendingRequests()) await onRequest(request);
    }
    if (links) {
      links.setNavigation(navigation);
      await links.initialize();
    }
    console.log('WalletConnect and DeepLink services initialized');
    // Not waited for: the user may leave the system's question open, and the back end may be slow
    void guarded('Failed to initialize notification services:', startNotifications);
    if (requestQueue) await replayQueue(requestQueue);
  };

  const sequence = async () => {
    signerMode = (await services.getAppMode()) === 'signer';
    await withTimeLimit(services.initializeNetwork(), networkTimeLimit);
    if (signerMode) {
      console.log(
        '[AppNavigator] Signer mode: skipping network services (WalletConnect, DeepLink, Notifications)',
      );
    } else {
      await startWalletServices();
    }
    const { startLedger } = services;
    if (!startLedger || stopped) return;
    await guarded('Failed to initialize Ledger transport service:', async () => {
      await startLedger();
      console.log('Ledger transport service initialized');
    });
  };

  sequence().catch((error) => console.error('Failed to initialize services:', error));

  return () => {
    stopped = true;
    if (listening) {
      walletConnect?.off('session_proposal', onProposal as Handler);
      walletConnect?.off('session_request', onRequest as Handler);
    }
    notifications?.cleanup();
  };
}
