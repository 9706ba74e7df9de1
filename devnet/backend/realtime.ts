/*
 * Streams new wallet_events rows over a socket that speaks the Phoenix channel protocol. After the
 * key and protocol version are checked, the socket registers one listener with the back end and
 * then handles frames: a join stores the binding ids of its topic, a leave removes them. A new row
 * is sent once for each joined topic with those ids, so the two paths share just the map of
 * topics.
 */
import type { SocketHandler } from '../http/routes.ts';
import { ANON_KEY } from './Backend.ts';
import type { Backend } from './Backend.ts';
import { SCHEMA, tables } from './tables.ts';
import type { Row } from './tables.ts';

interface Binding {
  event?: string;
  schema?: string;
  table?: string;
  filter?: string;
}

type Frame = [
  joinRef: string | null,
  ref: string | null,
  topic: string,
  event: string,
  payload: { config?: { postgres_changes?: Binding[] } },
];

/** The connection has no device id, so only public rows can be subscribed to. */
const isSupported = ({ event, schema, table, filter }: Binding) =>
  (event === 'INSERT' || event === '*') &&
  schema === SCHEMA &&
  table === 'wallet_events' &&
  !filter;

const columns = Object.entries(tables.wallet_events.columns).map(([name, type]) => ({
  name,
  type: type === 'integer' ? 'int8' : 'text',
}));

function parseFrame(text: string): Frame | undefined {
  try {
    const frame: unknown = JSON.parse(text);
    // Anything but a five-element array, including text that is not JSON, ends in undefined, and
    // the caller then closes the socket.
    return Array.isArray(frame) && frame.length === 5 ? (frame as Frame) : undefined;
  } catch {
    return undefined;
  }
}

/** The realtime API: each channel on a socket gets the new rows of wallet_events. */
export const realtime =
  (backend: Backend): SocketHandler =>
  (socket, { query }) => {
    if (query.get('apikey') !== ANON_KEY) return socket.close(1008, 'Invalid API key');
    if (query.get('vsn') !== '2.0.0') return socket.close(1002, 'Unknown protocol version');
    // Belongs to one socket and stays empty until a join, so rows that arrive before that are not
    // sent.
    const bindingIds = new Map<string, number[]>();
    const send = (...frame: unknown[]) => socket.send(JSON.stringify(frame));

    const sendRow = (record: Row) => {
      const data = {
        schema: SCHEMA,
        table: 'wallet_events',
        type: 'INSERT',
        commit_timestamp: new Date().toISOString(),
        columns,
        record,
        errors: null,
      };
      for (const [topic, ids] of bindingIds)
        send(null, null, topic, 'postgres_changes', { ids, data });
    };
    backend.listeners.add(sendRow);
    // Without this the back end would go on calling the listener of a closed socket.
    socket.on('close', () => backend.listeners.delete(sendRow));

    socket.on('message', (message) => {
      const frame = parseFrame(String(message));
      if (!frame) return socket.close(1003, 'Unknown frame');
      const [joinRef, ref, topic, event, payload] = frame;
      const reply = (status: 'ok' | 'error', response = {}) =>
        send(joinRef, ref, topic, 'phx_reply', { status, response });
      switch (event) {
        case 'phx_join': {
          const requested = payload?.config?.postgres_changes ?? [];
          // One unsupported binding refuses the whole join, and the topic is not stored.
          if (!requested.every(isSupported))
            return reply('error', { reason: 'Unable to subscribe' });
          // Ids count from 1 within a join, so two bindings get 1 and 2. The client receives them
          // in the reply and again with each row, which links the row to its bindings.
          const bindings = requested.map((binding, index) => ({ ...binding, id: index + 1 }));
          bindingIds.set(
            topic,
            bindings.map(({ id }) => id),
          );
          return reply('ok', { postgres_changes: bindings });
        }
        case 'phx_leave':
          bindingIds.delete(topic);
          return reply('ok');
        case 'heartbeat':
        case 'access_token':
          return reply('ok');
        default:
          return reply('error', { reason: `Unknown event ${event}` });
      }
    });
  };
