import { withErrorContext } from '@/utils/errors/withErrorContext';
import type { EventHub } from '@/utils/EventHub';
import { formatAccountAddress } from './chains';
import { RequestHandler } from './requests/RequestHandler';
import { requestKey } from './requests/TransactionRequestQueue';
import type {
  WalletConnectEvents,
  WalletConnectRequestEvent,
  WalletConnectSessionRecord,
} from './types';
import type { WalletConnectV1SessionData } from './v1/storedSession';
import { WalletConnectV1Client } from './v1/WalletConnectV1Client';
import { WalletConnectClient } from './v2/WalletConnectClient';

/** Version 1 sessions don't expire. They are listed with the lifetime of a new version 2 session. */
const WEEK_IN_SECONDS = 604_800;

/** The clients of both versions with the common handler for their requests. A reset replaces the whole object. */
export class Connections {
  /** The topic of the link that was opened last. A late answer to an earlier one, of either version, is left out. */
  latestLink?: string;
  private readonly isLatestLink = (topic: string) => topic === (this.latestLink ?? topic);
  readonly v1 = new WalletConnectV1Client();
  readonly v2 = new WalletConnectClient(this.isLatestLink);
  readonly requests: RequestHandler;
  /** Resolves when the stored sessions are loaded. Never rejects, and doesn't wait for a relay or bridge. */
  loaded: Promise<unknown> = Promise.resolve();

  constructor(private readonly events: EventHub<WalletConnectEvents>) {
    const { v1, v2 } = this;
    const requests = (this.requests = new RequestHandler({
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
      onCurrentChange: () => events.emit('request_changed', undefined),
      onUnanswered: (requests) => events.emit('requests_unanswered', requests),
    }));

    // Listen before the clients connect: the request for which the app was opened arrives first
    v1.events.on('session_request', (request) => {
      if (this.isLatestLink(request.topic)) events.emit('v1_session_request', request);
    });
    v1.events.on('connected_already', () => events.emit('connected_already', undefined));
    v1.events.on('call_request', (request) => requests.receive(request));
    v1.events.on('disconnect', () => this.sessionsChanged());
    v1.events.on('error', (error) => events.emit('connection_error', error));
    v2.events.on('session_proposal', (proposal) => events.emit('session_proposal', proposal));
    v2.events.on('connected_already', () => events.emit('connected_already', undefined));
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

  /** Starts to show requests, first those that were still unanswered when the app was closed. */
  async startRequests(): Promise<void> {
    await this.loaded;
    for (const request of this.v2.getPendingRequests()) this.requests.receive(request);
    await this.requests.open();
  }

  getSessions(): WalletConnectSessionRecord[] {
    return [...this.v2.getSessions(), ...this.getV1Sessions()];
  }

  /** Compares the version too: a version 1 dApp can choose any topic, also that of another dApp's version 2 session. */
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
