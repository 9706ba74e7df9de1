import type { Server } from 'node:http';
import type { Socket } from 'node:net';
import * as ws from 'ws';
import type WebSocket from 'ws';
import type { SocketHandler } from './routes.ts';
import type { Site } from './server.ts';

// The types that come with the dependencies are of an older version
const { WebSocketServer } = ws as unknown as { WebSocketServer: typeof WebSocket.Server };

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
    sockets.handleUpgrade(message, connection as Socket, head, (socket) =>
      (found.handler as SocketHandler)(socket, request),
    );
  });
  return () => sockets.clients.forEach((socket) => socket.terminate());
}
