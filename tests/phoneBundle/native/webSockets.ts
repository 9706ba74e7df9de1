import type { Device, Runtime } from './device';

/** The native part of React Native's `WebSocket`. */
export const createWebSockets = ({ sockets }: Device, { emit }: Runtime) => ({
  connect(url: string, protocols: string[] | null, _options: object, id: number) {
    const socket = new WebSocket(url, protocols ?? []);
    sockets.set(id, socket);
    socket.onopen = () => emit('websocketOpen', { id, protocol: socket.protocol });
    socket.onmessage = ({ data }) => emit('websocketMessage', { id, type: 'text', data });
    socket.onerror = () => emit('websocketFailed', { id, message: 'Failed' });
    socket.onclose = ({ code, reason }) => emit('websocketClosed', { id, code, reason });
  },
  send: (text: string, id: number) => sockets.get(id)?.send(text),
  close: (_code: number, _reason: string, id: number) => sockets.get(id)?.close(),
});

/** Closes all connections, and doesn't tell the app. */
export function loseConnections({ sockets }: Device): void {
  for (const socket of sockets.values()) {
    Object.assign(socket, { onopen: null, onmessage: null, onerror: null, onclose: null });
    socket.close();
  }
  sockets.clear();
}
