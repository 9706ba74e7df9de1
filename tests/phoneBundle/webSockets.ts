import type { Runtime } from './nativeModules';

/** The native part of React Native's `WebSocket`. */
export function createWebSockets(emit: Runtime['emit']) {
  const sockets = new Map<number, WebSocket>();
  return {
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
  };
}
