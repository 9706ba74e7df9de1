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
  /** The line is there, also after a loss. */
  onOpen(channel: BridgeChannel): void;
}

/** The encrypted way to the dApp of one link. Its topic, bridge and key never change. */
export class BridgeChannel {
  readonly socket: WalletConnectV1WebSocket;
  /** From the dApp's session request on. */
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

  /** Connects again if need be: the line is often gone after a visit to the dApp. Completes when the bridge has it. */
  async send(message: object): Promise<void> {
    await this.socket.connect();
    await this.socket.publishToTopic(
      this.session?.peerId ?? this.link.topic,
      encryptResponse(message, this.link.key),
    );
  }

  /** For what the dApp should hear, but nobody could act on if it doesn't. */
  tell(message: object): Promise<void> {
    return this.send(message).catch((error) => {
      console.warn('WC v1 Client: Failed to reach the dApp', error);
    });
  }
}
