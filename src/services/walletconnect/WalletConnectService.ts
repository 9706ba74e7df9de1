import { taskQueue } from '@/utils/async/taskQueue';
import { withTimeLimit } from '@/utils/async/withTimeLimit';
import { withErrorContext } from '@/utils/errors/withErrorContext';
import { EventHub } from '@/utils/EventHub';
import { addressOf } from './chains';
import { Connections } from './Connections';
import type { RequestDesk } from './requests/RequestDesk';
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

/** How long a reset waits for the dApps to be told. */
const FAREWELL_TIME = 3_000;

/** The wallet's part in WalletConnect, both versions. Signer mode never starts it. */
export class WalletConnectService {
  private static instance?: WalletConnectService;

  readonly events = new EventHub<WalletConnectEvents>('WalletConnectService');
  private connections?: Connections;
  private readonly runExclusive = taskQueue();

  static getInstance(): WalletConnectService {
    return (this.instance ??= new WalletConnectService());
  }

  /** Takes up the stored sessions in the background. Listen first. */
  initialize(): void {
    if (this.connections) return;
    this.connections = new Connections(this.events);
    this.connections.resume();
  }

  /** Puts the first unanswered request before the user, and lets the later ones follow. */
  openRequests(): Promise<void> {
    return this.started.openDesk();
  }

  get currentRequest(): WalletConnectRequestEvent | undefined {
    return this.connections?.requests.current;
  }

  get requests(): RequestDesk {
    return this.started.requests;
  }

  /**
   * The entrance for a "wc:" link of either version. Completes when the relay or bridge is reached; the dApp's
   * proposal follows as an event. A failure's message is fit for the screen and the log.
   */
  async pair(uri: string): Promise<void> {
    if (isWalletConnectRequestUri(uri)) return;
    const version = detectWalletConnectVersion(uri);
    if (!version) throw new Error('Unable to detect WalletConnect version from URI');
    if (version === 1) {
      const link = parseWalletConnectV1Uri(uri);
      if (!link) throw new Error('Invalid WalletConnect v1 URI format');
      await this.started.loaded; // it may be the link of the stored session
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
   * Shares these addresses and no others. Tells whether the dApp has the approval by now: until then it is on its
   * way, and can't be refused any more.
   */
  approveSession(proposal: Proposal, addresses: string[]): Promise<boolean> {
    return withErrorContext('Session approval failed', async () => {
      if (addresses.length === 0) throw new Error('No signable accounts available');
      if ('proposer' in proposal) return this.started.v2.approve(proposal, addresses);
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

  /** Completes when `getActiveSessions` knows the stored sessions. */
  async whenLoaded(): Promise<void> {
    await this.connections?.loaded;
  }

  getActiveSessions(): WalletConnectSessionRecord[] {
    return this.connections?.getSessions() ?? [];
  }

  getSessionOf(request: WalletConnectRequestEvent): WalletConnectSessionRecord | undefined {
    return this.connections?.sessionOf(request);
  }

  /** For the return to the foreground. The version 2 library looks after itself. */
  reconnect(): void {
    this.connections?.v1.reconnect();
  }

  /**
   * Takes the accounts that the wallet no longer has out of every session, and ends those that have no other.
   * What fails, for want of a relay, is made up for by the next call.
   */
  withdrawGoneAccounts(readAccounts: () => Promise<{ address: string }[]>): Promise<void> {
    return this.runExclusive(async () => {
      await this.whenLoaded();
      if (this.getActiveSessions().length === 0) return;
      const present = new Set((await readAccounts()).map(({ address }) => address));
      await this.forEachSession(async (session) => {
        const shared = new Set(session.accounts.map(addressOf));
        const kept = [...shared].filter((address) => present.has(address));
        if (kept.length === shared.size) return;
        if (kept.length === 0) return this.disconnectSession(session);
        const { v1, v2 } = this.started;
        await (session.version === 1 ? v1 : v2).updateSession(session.topic, kept);
      });
    });
  }

  /** Before the wallet's data is deleted: tells the dApps that can be reached, and forgets them all. */
  async endAllSessions(): Promise<void> {
    const { connections } = this;
    if (!connections) return;
    const told = connections.loaded.then(() =>
      this.forEachSession((session) => this.disconnectSession(session)),
    );
    await withTimeLimit(told, FAREWELL_TIME);
    await connections.stop();
    this.connections = new Connections(this.events); // the app goes on when a reset fails
    await this.connections.openDesk();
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
