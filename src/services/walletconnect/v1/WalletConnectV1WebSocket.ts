import { RestartableTimer } from '@/utils/async/RestartableTimer';
import { wait } from '@/utils/async/wait';
import { withTimeLimit } from '@/utils/async/withTimeLimit';
import { RequestFailure } from '@/utils/errors/RequestFailure';
import { parseJson } from '@/utils/json/parseJson';
import { generateClientId } from './encryption';

const WS_CONNECTION_TIMEOUT = 10_000;
const WS_RECONNECT_DELAY = 1_000;
const WS_MAX_RECONNECT_ATTEMPTS = 5;
/** A bridge confirms no subscription. */
const SETTLING_TIME = 100;
const ECHO_TIME = 5_000;
const NORMAL_CLOSURE = 1000;

/** Told like any other request that reaches nobody. */
class BridgeFailure extends RequestFailure {
  constructor(override readonly message: string) {
    super('noConnection');
  }
}

interface Listeners {
  onPayload(payload: string): void;
  onError(error: Error): void;
  onOpen(): void;
}

/** The line to a bridge. It carries texts by topic and knows nothing of sessions or encryption. */
export class WalletConnectV1WebSocket {
  private readonly bridgeUrl: string;
  private readonly topics = new Set<string>();
  private readonly reconnection = new RestartableTimer();
  private socket?: WebSocket;
  /** Settles when `socket` has opened, or failed to. */
  private opened?: Promise<void>;
  private reconnectAttempts = 0;
  private sendsBack = false;
  private cut: (reason: string) => void = () => {};
  /** What is still to come back from the bridge, by topic. */
  private readonly echoes = new Map<string, { hear(): void; lose(error: Error): void }>();
  private isDestroyed = false;

  constructor(
    bridge: string,
    private readonly listeners: Listeners,
  ) {
    this.bridgeUrl = bridge.replace(/^http/, 'ws');
  }

  /** Completes when the line is open: at once if it is, and also after reconnecting was given up. */
  async connect(): Promise<void> {
    if (this.isDestroyed) throw new Error('WebSocket not connected');
    this.reconnection.stop();
    this.opened ??= this.open(new WebSocket(this.bridgeUrl));
    await this.opened;
  }

  /** Holds for every later connection too, so it may be called before the first. */
  async subscribeToTopic(topic: string): Promise<void> {
    this.topics.add(topic);
    if (!this.isConnected()) return;
    this.sendSubscription(topic);
    await wait(SETTLING_TIME);
  }

  /**
   * Completes when the bridge has it, and fails when the line is lost before. No bridge confirms anything, but what
   * it is sent afterwards comes back only then. One that has never sent anything back is believed after a while.
   */
  async publishToTopic(topic: string, payload: string): Promise<void> {
    this.send({ topic, type: 'pub', payload, silent: true });
    const echo = generateClientId();
    const heard = new Promise<void>((hear, lose) => this.echoes.set(echo, { hear, lose }));
    this.sendSubscription(echo);
    this.send({ topic: echo, type: 'pub', payload: 'echo', silent: true });
    const isHeard = await withTimeLimit(
      heard.then(() => true),
      ECHO_TIME,
    ).finally(() => this.echoes.delete(echo));
    if (isHeard) this.sendsBack = true;
    if (isHeard || !this.sendsBack) return;
    // A phone that has changed its network can take minutes to notice
    this.cut('WebSocket error');
    throw new BridgeFailure('WebSocket error');
  }

  isConnected(): boolean {
    return this.socket?.readyState === WebSocket.OPEN;
  }

  destroy(): void {
    this.isDestroyed = true;
    this.reconnection.stop();
    this.topics.clear();
    this.socket?.close(NORMAL_CLOSURE);
  }

  private open(socket: WebSocket): Promise<void> {
    this.socket = socket;
    return new Promise((resolve, reject) => {
      // An error, the time limit and the closing may all report one loss
      const lose = (reason: string, code?: number) => {
        clearTimeout(timer);
        if (this.socket !== socket) return;
        this.socket = this.opened = undefined;
        for (const echo of this.echoes.values()) echo.lose(new BridgeFailure(reason));
        socket.close();
        reject(new BridgeFailure(reason));
        if (code !== NORMAL_CLOSURE) this.attemptReconnect();
      };
      this.cut = lose;
      const timer = setTimeout(() => lose('WebSocket connection timeout'), WS_CONNECTION_TIMEOUT);
      socket.onerror = () => lose('WebSocket error');
      socket.onclose = ({ code }) => lose('WebSocket error', code);
      socket.onmessage = ({ data }) => this.handleMessage(data);
      socket.onopen = () => {
        clearTimeout(timer);
        this.reconnectAttempts = 0;
        for (const topic of this.topics) this.sendSubscription(topic);
        resolve();
        this.listeners.onOpen();
      };
    });
  }

  private attemptReconnect(): void {
    if (this.isDestroyed) return;
    if (this.reconnectAttempts >= WS_MAX_RECONNECT_ATTEMPTS) {
      return this.listeners.onError(new Error('Failed to reconnect after maximum attempts'));
    }
    this.reconnection.start(
      () => void this.connect().catch(() => console.warn('WC v1 WebSocket: Reconnection failed')),
      WS_RECONNECT_DELAY * ++this.reconnectAttempts,
    );
  }

  private handleMessage(text: unknown): void {
    if (this.isDestroyed) return;
    const frame = typeof text === 'string' ? parseJson(text) : undefined;
    if (frame === undefined) return this.listeners.onError(new Error('Failed to parse message'));
    const { topic, type, payload } = Object(frame);
    this.echoes.get(topic)?.hear();
    if (type !== 'ack' && payload && typeof payload === 'string' && this.topics.has(topic)) {
      this.listeners.onPayload(payload);
    }
  }

  private sendSubscription(topic: string): void {
    this.send({ topic, type: 'sub', payload: '', silent: false });
  }

  private send(frame: { topic: string; type: 'pub' | 'sub'; payload: string; silent: boolean }) {
    if (!this.socket || !this.isConnected()) throw new Error('WebSocket not connected');
    this.socket.send(JSON.stringify(frame));
  }
}
