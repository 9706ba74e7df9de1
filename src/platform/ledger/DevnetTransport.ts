import Transport from '@ledgerhq/hw-transport';
import {
  DisconnectedDevice,
  DisconnectedDeviceDuringOperation,
} from '@ledgerhq/hw-transport/errors';

interface Exchange {
  resolve(answer: Buffer): void;
  reject(error: Error): void;
}

/** The WebSocket connection to the devnet's Ledger. Each command and each response is one message. */
export class DevnetTransport extends Transport {
  private pending?: Exchange;

  static async openAt(address: string): Promise<DevnetTransport> {
    const socket = new WebSocket(address);
    socket.binaryType = 'arraybuffer';
    await new Promise((resolve, reject) => {
      socket.onmessage = resolve; // the first message says that the device is there
      socket.onclose = () => reject(new DisconnectedDevice());
    });
    return new DevnetTransport(socket);
  }

  private constructor(private readonly socket: WebSocket) {
    super();
    socket.onmessage = ({ data }) => this.pending?.resolve(Buffer.from(data));
    socket.onclose = () => {
      this.pending?.reject(new DisconnectedDeviceDuringOperation());
      this.emit('disconnect', new DisconnectedDevice());
    };
  }

  override exchange(command: Buffer): Promise<Buffer> {
    return this.exchangeAtomicImpl(
      () =>
        new Promise<Buffer>((resolve, reject) => {
          this.pending = { resolve, reject };
          if (this.socket.readyState === WebSocket.OPEN) this.socket.send(command);
          else reject(new DisconnectedDeviceDuringOperation());
        }),
    );
  }

  override async close(): Promise<void> {
    this.socket.close();
  }
}
