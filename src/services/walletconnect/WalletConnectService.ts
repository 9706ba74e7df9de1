import { taskQueue } from '@/utils/async/taskQueue';
import { withTimeLimit } from '@/utils/async/withTimeLimit';
import { withErrorContext } from '@/utils/errors/withErrorContext';
import { EventHub } from '@/utils/EventHub';
import { addressOf } from './chains';
import { Connections } from './Connections';
import type { RequestHandler } from './requests/RequestHandler';
import type { SignableAccount } from './signableAccounts';
import type {
  Proposal,
  WalletConnectEvents,
  WalletConnectRequestEvent,
  WalletConnectSessionRecord,
} from './types';
import {
  detectWalletConnectVersion,
  isWalletConnectPairingUri,
  isWalletConnectRequestUri,
  parseWalletConnectUri,
  parseWalletConnectV1Uri,
} from './uri';

/** How long a reset waits until the dApps are notified. */
const DISCONNECT_TIMEOUT_MS = 3_000;

/** WalletConnect, versions 1 and 2. Not started in signer mode. */
export class WalletConnectService {
  private static instance?: WalletConnectService;

  readonly events = new EventHub<WalletConnectEvents>('WalletConnectService');
  private connections?: Connections;
  private readonly runExclusive = taskQueue();

  static getInstance(): WalletConnectService {
    return (this.instance ??= new WalletConnectService());
  }

  /** Resumes the stored sessions in the background. Add event listeners before calling this. */
  initialize(): void {
    if (this.connections) return;
    this.connections = new Connections(this.events);
    this.connections.resume();
  }

  /** Starts to show the unanswered requests, one after another. */
  openRequests(): Promise<void> {
    return this.started.startRequests();
  }

  get currentRequest(): WalletConnectRequestEvent | undefined {
    return this.connections?.requests.current;
  }

  get requests(): RequestHandler {
    return this.started.requests;
  }

  /**
   * Opens a "wc:" link of either version. Resolves when the relay or bridge is connected; the dApp's proposal follows
   * as an event. Error messages can be shown and logged, as they contain no keys. Once another link is opened, failures
   * no longer matter.
   */
  async pair(uri: string): Promise<void> {
    if (isWalletConnectRequestUri(uri)) return;
    const { started } = this;
    const { topic } = parseWalletConnectUri(uri);
    started.latestLink = topic;
    await this.connect(uri).catch((error) => {
      if (started.latestLink === topic) throw error;
    });
  }

  private async connect(uri: string): Promise<void> {
    const version = detectWalletConnectVersion(uri);
    if (!version) throw new Error('Unable to detect WalletConnect version from URI');
    if (version === 1) {
      const link = parseWalletConnectV1Uri(uri);
      if (!link) throw new Error('Invalid WalletConnect v1 URI format');
      await this.started.loaded; // the link may belong to the stored session
      return this.started.v1.connect(link);
    }
    if (!parseWalletConnectUri(uri).topic) {
      throw new Error('Invalid WalletConnect URI format - no topic found');
    }
    if (!isWalletConnectPairingUri(uri)) {
      throw new Error('Not a valid pairing URI - missing relay protocol');
    }
    await withErrorContext('Pairing failed', () => this.started.v2.pair(uri));
  }

  /**
   * Shares only these accounts. Resolves to true if the dApp has received the approval. Otherwise it is still being
   * sent, and can no longer be withdrawn.
   */
  approveSession(proposal: Proposal, accounts: readonly SignableAccount[]): Promise<boolean> {
    return withErrorContext('Session approval failed', async () => {
      if (accounts.length === 0) throw new Error('No signable accounts available');
      if ('proposer' in proposal) return this.started.v2.approve(proposal, accounts);
      const addresses = accounts.map(({ account }) => account.address);
      const isDelivered = await this.started.v1.approveSession(proposal, addresses);
      this.events.emit('sessions_changed', undefined);
      return isDelivered;
    });
  }

  rejectSession(proposal: Proposal): Promise<void> {
    return withErrorContext('Session rejection failed', () =>
      'proposer' in proposal
        ? this.started.v2.reject(proposal)
        : this.started.v1.rejectSession(proposal),
    );
  }

  disconnectSession({ topic, version }: WalletConnectSessionRecord): Promise<void> {
    return withErrorContext('Session disconnect failed', () =>
      version === 1 ? this.started.v1.disconnect(topic) : this.started.v2.disconnect(topic),
    );
  }

  /** Resolves when `getActiveSessions` includes the stored sessions. */
  async whenLoaded(): Promise<void> {
    await this.connections?.loaded;
  }

  getActiveSessions(): WalletConnectSessionRecord[] {
    return this.connections?.getSessions() ?? [];
  }

  getSessionOf(request: WalletConnectRequestEvent): WalletConnectSessionRecord | undefined {
    return this.connections?.sessionOf(request);
  }

  /** Called when the app returns to the foreground. */
  reconnect(): void {
    this.connections?.v1.reconnect();
    this.connections?.v2.reconnect();
  }

  /**
   * Removes accounts that are no longer in the wallet from all sessions, and ends sessions without any other account.
   * Changes that fail, for example while the phone is offline, are made by the next call.
   */
  removeDeletedAccounts(readAccounts: () => Promise<{ address: string }[]>): Promise<void> {
    return this.runExclusive(async () => {
      await this.whenLoaded();
      if (this.getActiveSessions().length === 0) return;
      const present = new Set((await readAccounts()).map(({ address }) => address));
      await this.forEachSession(async (session) => {
        const shared = new Set(session.accounts.map(addressOf));
        const remaining = [...shared].filter((address) => present.has(address));
        if (remaining.length === shared.size) return;
        if (remaining.length === 0) return this.disconnectSession(session);
        const { v1, v2 } = this.started;
        await (session.version === 1 ? v1 : v2).updateSession(session.topic, remaining);
      });
    });
  }

  /** Called before the wallet's data is deleted. Ends all sessions, and notifies the dApps that can be reached. */
  async endAllSessions(): Promise<void> {
    const { connections } = this;
    if (!connections) return;
    const disconnected = connections.loaded.then(() =>
      this.forEachSession((session) => this.disconnectSession(session)),
    );
    await withTimeLimit(disconnected, DISCONNECT_TIMEOUT_MS);
    await connections.stop();
    this.connections = new Connections(this.events); // new connections, as the wallet stays in use if the reset fails
    await this.connections.startRequests();
    this.events.emit('sessions_changed', undefined);
  }

  private async forEachSession(change: (session: WalletConnectSessionRecord) => Promise<void>) {
    const changes = this.getActiveSessions().map((session) =>
      change(session).catch((error) => console.error('Failed to change a session:', error)),
    );
    await Promise.all(changes);
  }

  private get started(): Connections {
    if (!this.connections) throw new Error('WalletConnect provider not initialized');
    return this.connections;
  }
}
