import {
  decryptRequest,
  encryptResponse,
  parseEncryptedPayload,
  type RpcRequest,
} from './messages';
import type { WalletConnectV1SessionData } from './storedSession';
import { WalletConnectV1WebSocket } from './WalletConnectV1WebSocket';

interface Listeners {
  onRequest(channel: BridgeChannel, request: RpcRequest): void;
  onError(channel: BridgeChannel, error: unknown): void;
  /** Also called after each reconnection. */
  onOpen(channel: BridgeChannel): void;
}

/** The encrypted connection to the dApp of one link. */
export class BridgeChannel {
  readonly socket: WalletConnectV1WebSocket;
  /** Set once the dApp has sent its session request. */
  session?: WalletConnectV1SessionData;

  constructor(
    readonly link: { readonly topic: string; readonly bridge: string; readonly key: string },
    listeners: Listeners,
  ) {
    this.socket = new WalletConnectV1WebSocket(link.bridge, {
      onOpen: () => listeners.onOpen(this),
      onError: (error) => listeners.onError(this, error),
      onPayload: (payload) => {
        try {
          const envelope = parseEncryptedPayload(payload);
          const request = envelope && decryptRequest(envelope, link.key);
          if (request) listeners.onRequest(this, request);
        } catch (error) {
          listeners.onError(this, error);
        }
      },
    });
  }

  /**
   * Connects again if needed, as phones often close the connection while the user is in the dApp. Resolves when the
   * bridge has received the message.
   */
  async send(message: object): Promise<void> {
    await this.socket.connect();
    await this.socket.publishToTopic(
      this.session?.peerId ?? this.link.topic,
      encryptResponse(message, this.link.key),
    );
  }

  /** For messages whose loss has no consequences. Never rejects. */
  trySend(message: object): Promise<void> {
    return this.send(message).catch((error) => {
      console.warn('WC v1 Client: Failed to reach the dApp', error);
    });
  }
}
