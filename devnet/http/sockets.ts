import type { Server } from 'node:http';
import type { Socket } from 'node:net';
import * as ws from 'ws';
import type WebSocket from 'ws';
import type { Fault } from './faults.ts';
import type { SocketHandler } from './routes.ts';
import type { Site } from './server.ts';

// The types that come with the dependencies are of an older version
const { WebSocketServer } = ws as unknown as { WebSocketServer: typeof WebSocket.Server };

/** An open line fails with the message that somebody sends through it, as one does whose network has gone. */
function meetTrouble(socket: WebSocket, next: () => Fault | undefined): void {
  const emit = socket.emit.bind(socket);
  socket.emit = (event: string | symbol, ...args: unknown[]) => {
    const fault = event === 'message' ? next() : undefined;
    if (!fault) return emit(event, ...args);
    if (fault.kind === 'slow') return Boolean(setTimeout(() => emit(event, ...args), fault.ms));
    if (fault.kind === 'lost') {
      const { send } = socket;
      socket.send = () => {};
      emit(event, ...args);
      socket.send = send;
    }
    socket.terminate();
    return true;
  };
}

/** Lets WebSocket connections in where a 'WS …' route waits for them. Gives what ends them all. */
export function acceptSockets(server: Server, site: () => Site): () => void {
  const sockets = new WebSocketServer({ noServer: true });
  server.on('upgrade', (message, connection, head) => {
    const { router, faults } = site();
    const url = new URL(message.url!, 'http://localhost');
    const found = router.find('WS', url.pathname);
    if (!found || faults.take('WS', url.pathname)) return connection.destroy();
    const request = {
      method: 'WS',
      path: url.pathname,
      params: found.params,
      query: url.searchParams,
      headers: message.headers,
    };
    sockets.handleUpgrade(message, connection as Socket, head, (socket) => {
      meetTrouble(socket, () => site().faults.take('MESSAGE', url.pathname));
      (found.handler as SocketHandler)(socket, request);
    });
  });
  return () => sockets.clients.forEach((socket) => socket.terminate());
}
