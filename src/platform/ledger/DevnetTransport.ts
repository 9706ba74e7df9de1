import Transport from '@ledgerhq/hw-transport';
import {
  DisconnectedDevice,
  DisconnectedDeviceDuringOperation,
} from '@ledgerhq/hw-transport/errors';

interface Exchange {
  resolve(answer: Buffer): void;
  reject(error: Error): void;
}

/** The line to the devnet's Ledger: each command is one message, and so is each answer. */
export class DevnetTransport extends Transport {
  private underWay?: Exchange;

  static async openAt(address: string): Promise<DevnetTransport> {
    const socket = new WebSocket(address);
    socket.binaryType = 'arraybuffer';
    await new Promise((resolve, reject) => {
      socket.onmessage = resolve; // a device that is there says so first
      socket.onclose = () => reject(new DisconnectedDevice());
    });
    return new DevnetTransport(socket);
  }

  private constructor(private readonly socket: WebSocket) {
    super();
    socket.onmessage = ({ data }) => this.underWay?.resolve(Buffer.from(data));
    socket.onclose = () => {
      this.underWay?.reject(new DisconnectedDeviceDuringOperation());
      this.emit('disconnect', new DisconnectedDevice());
    };
  }

  override exchange(command: Buffer): Promise<Buffer> {
    return this.exchangeAtomicImpl(
      () =>
        new Promise<Buffer>((resolve, reject) => {
          this.underWay = { resolve, reject };
          if (this.socket.readyState === WebSocket.OPEN) this.socket.send(command);
          else reject(new DisconnectedDeviceDuringOperation());
        }),
    );
  }

  override async close(): Promise<void> {
    this.socket.close();
  }
}
