import { SIGN_METHOD } from '@/services/walletconnect/config';
import type {
  SignedEntries,
  WalletConnectRequestEvent,
  WalletConnectV1SessionRequest,
} from '@/services/walletconnect/types';
import type { WalletConnectV1Config } from '@/services/walletconnect/uri';
import { withTimeLimit } from '@/utils/async/withTimeLimit';
import { EventHub } from '@/utils/EventHub';
import { BridgeChannel } from './BridgeChannel';
import { generateClientId } from './encryption';
import {
  createErrorResponse,
  createSessionApprovalResponse,
  createSessionUpdateMessage,
  createSignTxnResponse,
  DEFAULT_PEER_META,
  endsSession,
  extractTransactionsFromRequest,
  parseSessionRequest,
  type RpcRequest,
} from './messages';
import {
  clearSession,
  loadSession,
  storeSession,
  type WalletConnectV1SessionData,
} from './storedSession';

interface WalletConnectV1Events {
  session_request: WalletConnectV1SessionRequest;
  call_request: WalletConnectRequestEvent;
  /** The topic of a session that has ended, from either side. */
  disconnect: string;
  /** Of a link that is not approved yet; that link is given up. */
  error: unknown;
}

/** A bridge that is down must not keep anybody from leaving. */
const GOODBYE_TIME = 2_000;

/**
 * The wallet's side of version 1, with one session at a time. A new link waits beside the approved session and
 * takes its place only when the user approves it. Every answer names the topic that it is meant for.
 */
export class WalletConnectV1Client {
  readonly events = new EventHub<WalletConnectV1Events>('WalletConnectV1Client');
  private approved?: BridgeChannel;
  private waiting?: BridgeChannel;

  getSessionData(): WalletConnectV1SessionData | undefined {
    return this.approved?.session;
  }

  /** Takes up the stored session. Waits for the store, not for the bridge. */
  async resume(): Promise<void> {
    const stored = await loadSession();
    if (!stored) return;
    const { session, key } = stored;
    const { handshakeTopic: topic, bridge, clientId } = session;
    this.approved = this.openChannel({ topic, bridge, key }, clientId);
    this.approved.session = session;
    void this.announce(this.approved);
  }

  /** Completes when the bridge is reached. The dApp's wish follows as "session_request". */
  async connect(link: WalletConnectV1Config): Promise<void> {
    const { approved, waiting } = this;
    if (approved?.session && approved.link.topic === link.topic) {
      await approved.socket.connect();
      return this.announce(approved);
    }
    // The bridge hands out a session request only once
    if (waiting?.session && waiting.link.topic === link.topic) return this.ask(waiting.session);
    waiting?.socket.destroy();
    const channel = (this.waiting = this.openChannel(link, link.topic));
    try {
      await channel.socket.connect();
    } catch (error) {
      this.close(channel);
      throw error;
    }
  }

  /** Phones cut the lines of an app in the background. */
  reconnect(): void {
    for (const channel of [this.approved, this.waiting]) {
      channel?.socket.connect().catch(() => console.warn('WC v1 Client: Connection failed'));
    }
  }

  /**
   * Fails only while nothing has been given yet. From then on the session is there, to be used and ended; the
   * answer tells whether the dApp has heard of it by now.
   */
  async approveSession(
    request: WalletConnectV1SessionRequest,
    accounts: string[],
  ): Promise<boolean> {
    const { channel, session: asked } = this.waitingFor(request);
    const session = { ...asked, connected: true, isOnItsWay: true, accounts };
    await channel.socket.connect();
    await channel.socket.subscribeToTopic(session.clientId);
    const before = this.approved;
    channel.session = session;
    this.approved = channel;
    if (this.waiting === channel) this.waiting = undefined;
    await storeSession(session, channel.link.key);
    await this.announce(channel);
    if (before) void this.end(before);
    return !channel.session.isOnItsWay;
  }

  async rejectSession(request: WalletConnectV1SessionRequest): Promise<void> {
    const { channel } = this.waitingFor(request);
    await this.leave(channel, createErrorResponse(request.id, 'User rejected session'));
  }

  async updateSession(topic: string, accounts: string[]): Promise<void> {
    const channel = this.approvedAt(topic);
    channel.session = { ...channel.session!, accounts };
    await storeSession(channel.session, channel.link.key);
    await this.announce(channel);
  }

  async approveRequest(topic: string, id: number, result: SignedEntries): Promise<void> {
    await this.approvedAt(topic).send(createSignTxnResponse(id, result));
  }

  async rejectRequest(topic: string, id: number, message: string): Promise<void> {
    await this.approvedAt(topic).send(createErrorResponse(id, message));
  }

  /** Ends the approved session, and tells the dApp if it can be reached. */
  async disconnect(topic: string): Promise<void> {
    await this.end(this.approvedAt(topic));
  }

  /** Cuts every line without a word. */
  stop(): void {
    for (const channel of [this.approved, this.waiting]) if (channel) this.close(channel);
  }

  private openChannel(link: BridgeChannel['link'], topic: string): BridgeChannel {
    const opened = new BridgeChannel(link, {
      onOpen: (channel) => {
        if (channel === this.approved && channel.session?.isOnItsWay) void this.announce(channel);
      },
      onRequest: (channel, request) => this.handleMessage(channel, request),
      onError: (channel, error) => {
        console.warn('WC v1 Client: WebSocket error', error);
        if (channel !== this.waiting) return;
        this.close(channel);
        this.events.emit('error', error);
      },
    });
    void opened.socket.subscribeToTopic(topic);
    return opened;
  }

  private handleMessage(channel: BridgeChannel, request: RpcRequest): void {
    const { id, method, seal } = request;
    const { session } = channel;
    const refuse = (message: string) => void channel.tell(createErrorResponse(id, message));

    if (method === 'wc_sessionRequest') {
      // Who the peer is, is settled once: the user may be reading its name, or has approved it
      if (!session) this.handleSessionRequest(channel, request);
    } else if (endsSession(request)) {
      this.close(channel);
      void this.forget(channel);
    } else if (method !== SIGN_METHOD) {
      refuse(`Unsupported method: ${method}`);
    } else if (!session || channel !== this.approved) {
      refuse('Session not approved');
    } else {
      const entries = extractTransactionsFromRequest(request);
      if (!entries) return refuse('Invalid request format');
      const params = { request: { method, params: [entries] }, chainId: session.chainId };
      this.events.emit('call_request', { id, topic: channel.link.topic, seal, params, version: 1 });
    }
  }

  private handleSessionRequest(channel: BridgeChannel, request: RpcRequest): void {
    const { peerId, peerMeta, chainId } = parseSessionRequest(request);
    channel.session = {
      connected: false,
      accounts: [],
      chainId,
      bridge: channel.link.bridge,
      clientId: generateClientId(),
      clientMeta: DEFAULT_PEER_META,
      peerId,
      peerMeta,
      handshakeId: request.id,
      handshakeTopic: channel.link.topic,
    };
    this.ask(channel.session);
  }

  private ask({ handshakeId, handshakeTopic, peerMeta, chainId }: WalletConnectV1SessionData) {
    this.events.emit('session_request', {
      id: handshakeId,
      topic: handshakeTopic,
      peerMeta,
      chainId,
    });
  }

  /** Tells the dApp which accounts it has: at first as the answer to its request, until that has arrived. */
  private async announce(channel: BridgeChannel): Promise<void> {
    const session = channel.session!;
    const { chainId, accounts, isOnItsWay, handshakeId } = session;
    if (!isOnItsWay) {
      return channel.tell(createSessionUpdateMessage({ approved: true, chainId, accounts }));
    }
    try {
      await channel.send(createSessionApprovalResponse(handshakeId, session));
    } catch (error) {
      return console.warn('WC v1 Client: The approval has not arrived', error);
    }
    if (channel !== this.approved) return;
    channel.session = { ...channel.session!, isOnItsWay: undefined };
    await storeSession(channel.session, channel.link.key);
  }

  private async end(channel: BridgeChannel): Promise<void> {
    const goodbye = createSessionUpdateMessage({ approved: false, chainId: null, accounts: null });
    await Promise.all([this.leave(channel, goodbye), this.forget(channel)]);
  }

  private async leave(channel: BridgeChannel, lastWord: object): Promise<void> {
    this.release(channel);
    await withTimeLimit(channel.tell(lastWord), GOODBYE_TIME);
    channel.socket.destroy();
  }

  private async forget({ link: { topic } }: BridgeChannel): Promise<void> {
    await clearSession(topic);
    this.events.emit('disconnect', topic);
  }

  private close(channel: BridgeChannel): void {
    this.release(channel);
    channel.socket.destroy();
  }

  private release(channel: BridgeChannel): void {
    if (this.approved === channel) this.approved = undefined;
    if (this.waiting === channel) this.waiting = undefined;
  }

  private waitingFor({ id, topic }: WalletConnectV1SessionRequest) {
    const channel = this.waiting;
    if (channel?.link.topic !== topic || channel.session?.handshakeId !== id) {
      throw new Error('No pending session request');
    }
    return { channel, session: channel.session };
  }

  private approvedAt(topic: string): BridgeChannel {
    if (this.approved?.link.topic !== topic) throw new Error('Client not connected');
    return this.approved;
  }
}
