import { withErrorContext } from '@/utils/errors/withErrorContext';
import type { EventHub } from '@/utils/EventHub';
import { formatAccountAddress } from './chains';
import { RequestDesk } from './requests/RequestDesk';
import { requestKey } from './requests/TransactionRequestQueue';
import type {
  WalletConnectEvents,
  WalletConnectRequestEvent,
  WalletConnectSessionRecord,
} from './types';
import type { WalletConnectV1SessionData } from './v1/storedSession';
import { WalletConnectV1Client } from './v1/WalletConnectV1Client';
import { WalletConnectClient } from './v2/WalletConnectClient';

/** Version 1 sessions don't expire. They are listed with the time that a fresh one of version 2 has. */
const WEEK_IN_SECONDS = 604_800;

/** The clients of both versions and the desk for their requests, wired together. A reset replaces them all. */
export class Connections {
  readonly v1 = new WalletConnectV1Client();
  readonly v2 = new WalletConnectClient();
  readonly requests: RequestDesk;
  /** Completes when the stored sessions are known. Never fails, and waits for no relay or bridge. */
  loaded: Promise<unknown> = Promise.resolve();

  constructor(private readonly events: EventHub<WalletConnectEvents>) {
    const { v1, v2 } = this;
    const requests = (this.requests = new RequestDesk({
      send: ({ version, topic, id }, answer) => {
        const client = version === 1 ? v1 : v2;
        return typeof answer === 'string'
          ? withErrorContext('Request rejection failed', () =>
              client.rejectRequest(topic, id, answer),
            )
          : withErrorContext('Request response failed', () =>
              client.approveRequest(topic, id, answer),
            );
      },
      isAwaited: (request) => this.isAwaited(request),
      onTurn: () => events.emit('request_changed', undefined),
    }));

    // Before either client connects: the request that woke the app is the first thing to arrive
    v1.events.on('session_request', (request) => events.emit('v1_session_request', request));
    v1.events.on('call_request', (request) => requests.receive(request));
    v1.events.on('disconnect', () => this.sessionsChanged());
    v1.events.on('error', (error) => events.emit('connection_error', error));
    v2.events.on('session_proposal', (proposal) => events.emit('session_proposal', proposal));
    v2.events.on('session_request', (request) => requests.receive(request));
    v2.events.on('session_request_expire', (id) => {
      requests.drop((request) => request.version !== 1 && request.id === id);
    });
    v2.events.on('sessions_changed', () => this.sessionsChanged());
  }

  resume(): void {
    this.loaded = Promise.all([
      this.v1.resume(),
      this.v2.resume().catch((error) => console.error('Failed to load existing sessions:', error)),
    ]).then(() => this.sessionsChanged());
  }

  /** Gives requests their turns from now on, first those that the last run left unanswered. */
  async openDesk(): Promise<void> {
    await this.loaded;
    for (const request of this.v2.getPendingRequests()) this.requests.receive(request);
    await this.requests.open();
  }

  getSessions(): WalletConnectSessionRecord[] {
    return [...this.v2.getSessions(), ...this.getV1Sessions()];
  }

  /** A version 1 dApp chooses its topic freely, and could choose that of another's version 2 session. */
  sessionOf({ topic, version }: WalletConnectRequestEvent) {
    const sessions = version === 1 ? this.getV1Sessions() : this.v2.getSessions();
    return sessions.find((session) => session.topic === topic);
  }

  async stop(): Promise<void> {
    this.v1.stop();
    await Promise.all([this.requests.close(), this.v2.stop()]);
  }

  private isAwaited(request: WalletConnectRequestEvent): boolean {
    if (request.version === 1) return !!this.sessionOf(request);
    return this.v2.getPendingRequests().some((other) => requestKey(other) === requestKey(request));
  }

  private sessionsChanged(): void {
    this.requests.drop((request) => !this.sessionOf(request));
    this.events.emit('sessions_changed', undefined);
  }

  private getV1Sessions(): WalletConnectSessionRecord[] {
    const session = this.v1.getSessionData();
    return session ? [toSessionRecord(session)] : [];
  }
}

function toSessionRecord(session: WalletConnectV1SessionData): WalletConnectSessionRecord {
  const chain = `algorand:${session.chainId}`;
  const accounts = session.accounts.map((address) => formatAccountAddress(chain, address));
  return {
    topic: session.handshakeTopic,
    version: 1,
    peerMetadata: session.peerMeta,
    accounts,
    expiry: Math.floor(Date.now() / 1000) + WEEK_IN_SECONDS,
  };
}
