import { once } from 'node:events';
import { type AddressInfo, connect, createServer, type Socket } from 'node:net';

/** Forwards connections to a server, and can lose them as a phone does that is in a pocket. */
export async function losableConnections(server: string) {
  const connections = new Map<Socket, Socket>();
  let opened = 0;
  let isNextLost = false;

  async function lose(client: Socket, remote: Socket) {
    client.unpipe(remote);
    remote.unpipe(client);
    client.resume();
    if (!remote.closed) await once(remote.resume().end(), 'close');
  }

  const forwarder = createServer((client) => {
    opened += 1;
    const remote = connect(Number(new URL(server).port), '127.0.0.1');
    for (const socket of [client, remote]) socket.on('error', () => {});
    client.pipe(remote).pipe(client);
    if (isNextLost) remote.once('data', () => void lose(client, remote));
    isNextLost = false;
    client.on('close', () => {
      remote.destroy();
      connections.delete(client);
    });
    connections.set(client, remote);
  });
  forwarder.listen(0, '127.0.0.1');
  await once(forwarder, 'listening');

  return {
    url: `http://127.0.0.1:${(forwarder.address() as AddressInfo).port}`,
    /** How many connections were opened until now. */
    countOpened: () => opened,
    /** The server notices it. For the clients, the connections stay open, but nothing arrives any more. */
    async loseAll() {
      for (const [client, remote] of connections) await lose(client, remote);
    },
    /**
     * As while the app is suspended: the server's next message waits in the phone. Resolves once it has arrived there, to what
     * delivers it.
     */
    holdNextMessage: () =>
      Promise.any(
        [...connections].map(async ([client, remote]) => {
          remote.unpipe(client);
          const [message] = await once(remote.resume(), 'data');
          return () => client.write(message);
        }),
      ),
    /** Each connection breaks with the next message of the server, which is lost. */
    breakWithNextMessage() {
      for (const [client, remote] of connections) {
        remote.unpipe(client);
        remote.once('data', () => client.destroy()).resume();
      }
    },
    /** Loses the next connection as soon as the server has accepted it. */
    loseNext: () => void (isNextLost = true),
    close() {
      forwarder.close();
      for (const client of connections.keys()) client.destroy();
    },
  };
}
