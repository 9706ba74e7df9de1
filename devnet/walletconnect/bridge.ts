import type WebSocket from 'ws';
import type { SocketHandler } from '../http/routes.ts';

/** A WalletConnect 1 bridge: forwards messages by topic, and stores them until somebody subscribes. */
export function bridge(): SocketHandler {
  const subscriptions = new Map<WebSocket, Set<string>>();
  /** The newest first. They are delivered in this order, as by the original bridge. */
  let pending: { topic: string; text: string }[] = [];

  function deliver() {
    pending = pending.filter(({ topic, text }) => {
      const readers = [...subscriptions].filter(
        ([socket, topics]) => socket.readyState === socket.OPEN && topics.has(topic),
      );
      for (const [socket] of readers) socket.send(text);
      return readers.length === 0;
    });
  }

  return (socket) => {
    const topics = new Set<string>();
    subscriptions.set(socket, topics);
    socket.on('close', () => subscriptions.delete(socket));
    socket.on('message', (data) => {
      try {
        const text = String(data);
        const { topic, type } = JSON.parse(text);
        if (type === 'sub') topics.add(topic);
        if (type === 'pub') pending.unshift({ topic, text });
        deliver();
      } catch {
        socket.close(1007, 'Not a frame');
      }
    });
  };
}
