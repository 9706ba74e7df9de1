import type { Server } from 'node:http';
import type { Socket } from 'node:net';
import * as ws from 'ws';
import type WebSocket from 'ws';
import type { Fault } from './faults.ts';
import type { SocketHandler } from './routes.ts';
import type { ServerState } from './server.ts';

// The installed types belong to an older version of the package
const { WebSocketServer } = ws as unknown as { WebSocketServer: typeof WebSocket.Server };

/** Applies a fault when a message arrives, as a lost network is noticed only when something is sent. */
function injectFaults(socket: WebSocket, takeFault: () => Fault | undefined): void {
  const emit = socket.emit.bind(socket);
  socket.emit = (event: string | symbol, ...args: unknown[]) => {
    const fault = event === 'message' ? takeFault() : undefined;
    if (!fault) return emit(event, ...args);
    if (fault.kind === 'slow') return Boolean(setTimeout(() => emit(event, ...args), fault.ms));
    if (fault.kind === 'responseLost') {
      const { send } = socket;
      socket.send = () => {};
      emit(event, ...args);
      socket.send = send;
    }
    socket.terminate();
    return true;
  };
}

/** Accepts WebSocket connections for the 'WS …' routes. Returns a function that ends all of them. */
export function acceptSockets(server: Server, site: () => ServerState): () => void {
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
      injectFaults(socket, () => site().faults.take('MESSAGE', url.pathname));
      (found.handler as SocketHandler)(socket, request);
    });
  });
  return () => sockets.clients.forEach((socket) => socket.terminate());
}
