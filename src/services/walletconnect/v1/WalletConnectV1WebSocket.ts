import { TimerSlot } from '@/utils/async/TimerSlot';
import { wait } from '@/utils/async/wait';
import { RequestFailure } from '@/utils/errors/RequestFailure';
import { parseJson } from '@/utils/json/parseJson';

const WS_CONNECTION_TIMEOUT = 10_000;
const WS_RECONNECT_DELAY = 1_000;
const WS_MAX_RECONNECT_ATTEMPTS = 5;
/** A bridge confirms no subscription. */
const SETTLING_TIME = 100;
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
}

/** The line to a bridge. It carries texts by topic and knows nothing of sessions or encryption. */
export class WalletConnectV1WebSocket {
  private readonly bridgeUrl: string;
  private readonly topics = new Set<string>();
  private readonly reconnection = new TimerSlot();
  private socket?: WebSocket;
  /** Settles when `socket` has opened, or failed to. */
  private opened?: Promise<void>;
  private reconnectAttempts = 0;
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

  publishToTopic(topic: string, payload: string): void {
    this.send({ topic, type: 'pub', payload, silent: true });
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
        socket.close();
        reject(new BridgeFailure(reason));
        if (code !== NORMAL_CLOSURE) this.attemptReconnect();
      };
      const timer = setTimeout(() => lose('WebSocket connection timeout'), WS_CONNECTION_TIMEOUT);
      socket.onerror = () => lose('WebSocket error');
      socket.onclose = ({ code }) => lose('WebSocket error', code);
      socket.onmessage = ({ data }) => this.handleMessage(data);
      socket.onopen = () => {
        clearTimeout(timer);
        this.reconnectAttempts = 0;
        for (const topic of this.topics) this.sendSubscription(topic);
        resolve();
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
