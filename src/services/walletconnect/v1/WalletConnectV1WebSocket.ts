import { RestartableTimer } from '@/utils/async/RestartableTimer';
import { wait } from '@/utils/async/wait';
import { withTimeLimit } from '@/utils/async/withTimeLimit';
import { RequestFailure } from '@/utils/errors/RequestFailure';
import { parseJson } from '@/utils/json/parseJson';
import { generateClientId } from './encryption';

const WS_CONNECTION_TIMEOUT = 10_000;
const WS_RECONNECT_DELAY = 1_000;
const WS_MAX_RECONNECT_ATTEMPTS = 5;
/** Bridges don't confirm subscriptions, so wait a moment. */
const SUBSCRIPTION_DELAY_MS = 100;
/** Some mobile networks answer only after three seconds. */
const ECHO_TIMEOUT_MS = 5_000;
const NORMAL_CLOSURE = 1000;
/** A phone needs seconds to decrypt a megabyte. The longest request that can be signed is shorter. */
const MAX_FRAME_LENGTH = 2_500_000;
/**
 * Once messages of that length have been read, the rest of this time's is ignored: a dApp that never stops could block the
 * phone, also the way to disconnect that dApp, and again after each restart.
 */
const READING_PERIOD_MS = 10_000;
/** A short message also takes milliseconds to decrypt and to answer, as long as one of this length. */
const MIN_COUNTED_LENGTH = MAX_FRAME_LENGTH / 100;

/** A `RequestFailure`, so that it is explained to the user like a failed HTTP request. */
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

/** The WebSocket connection to a bridge. It sends and receives encrypted payloads by topic. */
export class WalletConnectV1WebSocket {
  private readonly bridgeUrl: string;
  private readonly topics = new Set<string>();
  private readonly reconnection = new RestartableTimer();
  private socket?: WebSocket;
  /** Settled when `socket` has opened or failed. */
  private opened?: Promise<void>;
  private reconnectAttempts = 0;
  /** Resolves to whether the bridge has confirmed the end, and so has received everything that was sent before. */
  private dropConnection = (_reason: string): Promise<boolean> => Promise.resolve(false);
  /** Test messages that the bridge hasn't sent back yet, by topic. */
  private readonly echoes = new Map<string, { resolve(): void; reject(error: Error): void }>();
  private readonly read = { length: 0, since: -Infinity };
  private isDestroyed = false;

  constructor(
    bridge: string,
    private readonly listeners: Listeners,
  ) {
    this.bridgeUrl = bridge.replace(/^http/, 'ws');
  }

  /** Resolves when the connection is open. Also connects again after the automatic attempts have ended. */
  async connect(): Promise<void> {
    if (this.isDestroyed) throw new Error('WebSocket not connected');
    this.reconnection.stop();
    this.opened ??= this.open(new WebSocket(this.bridgeUrl));
    await this.opened;
  }

  /** Replaces a connection that was lost without notice, as can happen while the app is in the background. */
  async reconnect(): Promise<void> {
    await this.connect();
    if (await this.isEchoed()) return;
    void this.dropConnection('WebSocket error');
    await this.connect();
  }

  /** Can be called before `connect`. The subscription is repeated after each reconnection. */
  async subscribeToTopic(topic: string): Promise<void> {
    this.topics.add(topic);
    if (!this.isConnected()) return;
    this.sendSubscription(topic);
    await wait(SUBSCRIPTION_DELAY_MS);
  }

  /**
   * Resolves when the bridge has received the message, and rejects if the connection is lost before. Bridges don't
   * confirm messages, so a second message is sent to a topic of our own: once it comes back, the first one has arrived
   * too. If none comes back, the connection is closed, which every server confirms.
   */
  async publishToTopic(topic: string, payload: string): Promise<void> {
    const { dropConnection } = this;
    this.send({ topic, type: 'pub', payload, silent: true });
    if (await this.isEchoed().catch(() => false)) return;
    // After a change of networks, a phone can take minutes to report that the connection is lost
    const hasArrived = await withTimeLimit(dropConnection('WebSocket error'), ECHO_TIMEOUT_MS);
    if (!hasArrived) throw new BridgeFailure('WebSocket error');
  }

  isConnected(): boolean {
    return this.socket?.readyState === WebSocket.OPEN;
  }

  destroy(): void {
    this.isDestroyed = true;
    this.reconnection.stop();
    this.topics.clear();
    void this.dropConnection('WebSocket error');
  }

  /** Whether the bridge returns a test message in time. Rejects if the connection is lost before. */
  private async isEchoed(): Promise<boolean> {
    const echo = generateClientId();
    const echoed = new Promise<void>((resolve, reject) =>
      this.echoes.set(echo, { resolve, reject }),
    );
    this.sendSubscription(echo);
    this.send({ topic: echo, type: 'pub', payload: 'echo', silent: true });
    const hasReturned = await withTimeLimit(
      echoed.then(() => true),
      ECHO_TIMEOUT_MS,
    ).finally(() => this.echoes.delete(echo));
    return hasReturned === true;
  }

  private open(socket: WebSocket): Promise<void> {
    this.socket = socket;
    return new Promise((resolve, reject) => {
      // The error, the timeout and the close event can all report the same lost connection
      const handleLoss = (reason: string, code?: number) => {
        clearTimeout(timer);
        if (this.socket !== socket) return;
        this.socket = this.opened = undefined;
        for (const echo of this.echoes.values()) echo.reject(new BridgeFailure(reason));
        socket.close(NORMAL_CLOSURE);
        reject(new BridgeFailure(reason));
        if (code !== NORMAL_CLOSURE) this.attemptReconnect();
      };
      let isEndConfirmed: Promise<boolean> | undefined;
      this.dropConnection = (reason) =>
        (isEndConfirmed ??= new Promise((resolve) => {
          if (this.socket !== socket) return resolve(false); // it was lost before
          socket.onclose = ({ code }) => resolve(code === NORMAL_CLOSURE);
          handleLoss(reason);
        }));
      const timer = setTimeout(
        () => handleLoss('WebSocket connection timeout'),
        WS_CONNECTION_TIMEOUT,
      );
      socket.onerror = () => handleLoss('WebSocket error');
      socket.onclose = ({ code }) => handleLoss('WebSocket error', code);
      socket.onmessage = ({ data }) => this.handleMessage(data);
      socket.onopen = () => {
        if (this.socket !== socket) return socket.close(); // Android ignores a `close` before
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
    const isReadable = typeof text === 'string' && text.length <= MAX_FRAME_LENGTH;
    const frame = isReadable ? parseJson(text) : undefined;
    if (frame === undefined) return this.listeners.onError(new Error('Failed to parse message'));
    const { topic, type, payload } = Object(frame);
    this.echoes.get(topic)?.resolve();
    const isOurs = type !== 'ack' && this.topics.has(topic);
    if (isOurs && payload && typeof payload === 'string' && this.hasTimeFor(payload)) {
      this.listeners.onPayload(payload);
    }
  }

  private hasTimeFor({ length }: string): boolean {
    const { read } = this;
    const now = performance.now();
    if (now - read.since >= READING_PERIOD_MS) Object.assign(read, { length: 0, since: now });
    const hasTime = read.length < MAX_FRAME_LENGTH;
    read.length += Math.max(length, MIN_COUNTED_LENGTH);
    return hasTime;
  }

  private sendSubscription(topic: string): void {
    this.send({ topic, type: 'sub', payload: '', silent: false });
  }

  private send(frame: { topic: string; type: 'pub' | 'sub'; payload: string; silent: boolean }) {
    if (!this.socket || !this.isConnected()) throw new Error('WebSocket not connected');
    this.socket.send(JSON.stringify(frame));
  }
}
