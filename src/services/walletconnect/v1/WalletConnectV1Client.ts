import { NO_PROPOSAL, SIGN_METHOD } from '@/services/walletconnect/config';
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
  connected_already: undefined;
  call_request: WalletConnectRequestEvent;
  /** The topic of a session that was ended by the wallet or the dApp. */
  disconnect: string;
  /** The connection of a link that isn't approved yet has failed. The link is closed. */
  error: unknown;
}

/** How long to wait for the last message of a session if the bridge can't be reached. */
const CLOSE_TIMEOUT_MS = 2_000;

/**
 * The client for version 1, with one session at a time. A new link is pending next to the approved session, and
 * replaces it once the user approves it. Methods that answer a dApp take its topic, as the session may have been
 * replaced.
 */
export class WalletConnectV1Client {
  readonly events = new EventHub<WalletConnectV1Events>('WalletConnectV1Client');
  private approved?: BridgeChannel;
  private pending?: BridgeChannel;

  getSessionData(): WalletConnectV1SessionData | undefined {
    return this.approved?.session;
  }

  /** Resumes the stored session. Doesn't wait for the connection to the bridge. */
  async resume(): Promise<void> {
    const stored = await loadSession();
    if (!stored) return;
    const { session, key } = stored;
    const { handshakeTopic: topic, bridge, clientId } = session;
    this.approved = this.openChannel({ topic, bridge, key }, clientId);
    this.approved.session = session;
    void this.sendAccounts(this.approved);
  }

  /**
   * Resolves when the bridge is connected. The dApp's request follows as "session_request", or "connected_already" is
   * emitted.
   */
  async connect(link: WalletConnectV1Config): Promise<void> {
    const { approved, pending } = this;
    if (approved?.session && approved.link.topic === link.topic) {
      void this.sendAccounts(approved);
      return this.events.emit('connected_already', undefined);
    }
    // The bridge delivers a session request only once, and it may be on its way
    if (pending?.link.topic === link.topic)
      return pending.session ? this.emitSessionRequest(pending.session) : pending.socket.connect();
    pending?.socket.destroy();
    const channel = (this.pending = this.openChannel(link, link.topic));
    try {
      await channel.socket.connect();
    } catch (error) {
      this.close(channel);
      throw error;
    }
  }

  /** Phones close the connections of apps in the background. */
  reconnect(): void {
    for (const channel of [this.approved, this.pending]) {
      channel?.socket.reconnect().catch(() => console.warn('WC v1 Client: Connection failed'));
    }
  }

  /**
   * Only rejects before anything was approved. After that, the session exists even if the dApp doesn't know it yet.
   * Resolves to true if the dApp has received the approval.
   */
  async approveSession(
    request: WalletConnectV1SessionRequest,
    accounts: string[],
  ): Promise<boolean> {
    const { channel, session: requested } = this.getPending(request);
    const session = { ...requested, connected: true, isOnItsWay: true, accounts };
    await channel.socket.connect();
    await channel.socket.subscribeToTopic(session.clientId);
    this.getPending(request); // the dApp may have left meanwhile, or another link was opened
    const previous = this.approved;
    channel.session = session;
    this.approved = channel;
    if (this.pending === channel) this.pending = undefined;
    await storeSession(session, channel.link.key);
    await this.sendAccounts(channel);
    if (previous) void this.endSession(previous);
    return !channel.session.isOnItsWay;
  }

  async rejectSession(request: WalletConnectV1SessionRequest): Promise<void> {
    const { channel } = this.getPending(request);
    await this.sendAndClose(channel, createErrorResponse(request.id, 'User rejected session'));
  }

  async updateSession(topic: string, accounts: string[]): Promise<void> {
    const channel = this.getApproved(topic);
    channel.session = { ...channel.session!, accounts };
    await storeSession(channel.session, channel.link.key);
    await this.sendAccounts(channel);
  }

  async approveRequest(topic: string, id: number, result: SignedEntries): Promise<void> {
    await this.getApproved(topic).send(createSignTxnResponse(id, result));
  }

  async rejectRequest(topic: string, id: number, message: string): Promise<void> {
    await this.getApproved(topic).send(createErrorResponse(id, message));
  }

  /** Ends the approved session, and notifies the dApp if it can be reached. */
  async disconnect(topic: string): Promise<void> {
    await this.endSession(this.getApproved(topic));
  }

  /** Closes all connections without a message to the dApps. */
  stop(): void {
    for (const channel of [this.approved, this.pending]) if (channel) this.close(channel);
  }

  private openChannel(link: BridgeChannel['link'], topic: string): BridgeChannel {
    const opened = new BridgeChannel(link, {
      onOpen: (channel) => {
        if (channel === this.approved && channel.session?.isOnItsWay)
          void this.sendAccounts(channel);
      },
      onRequest: (channel, request) => this.handleMessage(channel, request),
      onError: (channel, error) => {
        console.warn('WC v1 Client: WebSocket error', error);
        if (channel !== this.pending) return;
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
    const refuse = (message: string) => void channel.trySend(createErrorResponse(id, message));

    if (method === 'wc_sessionRequest') {
      // Only the first one counts: the user may be reading the dApp's name, or has approved it
      if (!session) this.handleSessionRequest(channel, request);
    } else if (endsSession(request)) {
      this.close(channel);
      void this.deleteSession(channel);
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
    this.emitSessionRequest(channel.session);
  }

  private emitSessionRequest({
    handshakeId,
    handshakeTopic,
    peerMeta,
    chainId,
  }: WalletConnectV1SessionData) {
    this.events.emit('session_request', {
      id: handshakeId,
      topic: handshakeTopic,
      peerMeta,
      chainId,
    });
  }

  /** Sends the shared accounts: as the response to the session request until the bridge has it, then as an update. */
  private async sendAccounts(channel: BridgeChannel): Promise<void> {
    const session = channel.session!;
    const response = createSessionApprovalResponse(session.handshakeId, session);
    if (!session.isOnItsWay) {
      // A dApp that has lost the response, or gets it later, takes the update for it: so it has to contain the same
      return channel.trySend(createSessionUpdateMessage(response.result));
    }
    try {
      await channel.send(response);
    } catch (error) {
      return console.warn('WC v1 Client: The approval has not arrived', error);
    }
    if (channel !== this.approved) return;
    channel.session = { ...channel.session!, isOnItsWay: undefined };
    await storeSession(channel.session, channel.link.key);
  }

  private async endSession(channel: BridgeChannel): Promise<void> {
    const endMessage = createSessionUpdateMessage({
      approved: false,
      chainId: null,
      accounts: null,
    });
    await Promise.all([this.sendAndClose(channel, endMessage), this.deleteSession(channel)]);
  }

  private async sendAndClose(channel: BridgeChannel, lastMessage: object): Promise<void> {
    this.release(channel);
    await withTimeLimit(channel.trySend(lastMessage), CLOSE_TIMEOUT_MS);
    channel.socket.destroy();
  }

  private async deleteSession({ link: { topic } }: BridgeChannel): Promise<void> {
    await clearSession(topic);
    this.events.emit('disconnect', topic);
  }

  private close(channel: BridgeChannel): void {
    this.release(channel);
    channel.socket.destroy();
  }

  private release(channel: BridgeChannel): void {
    if (this.approved === channel) this.approved = undefined;
    if (this.pending === channel) this.pending = undefined;
  }

  private getPending({ id, topic }: WalletConnectV1SessionRequest) {
    const channel = this.pending;
    if (channel?.link.topic !== topic || channel.session?.handshakeId !== id) {
      throw new Error(NO_PROPOSAL);
    }
    return { channel, session: channel.session };
  }

  private getApproved(topic: string): BridgeChannel {
    if (this.approved?.link.topic !== topic) throw new Error('Client not connected');
    return this.approved;
  }
}
