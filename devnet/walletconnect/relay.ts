import { createHash } from 'node:crypto';
import type WebSocket from 'ws';
import { isSignedBy } from '../chain/signatures.ts';
import type { SocketHandler } from '../http/routes.ts';

interface StoredMessage {
  data: { topic: string; message: string; publishedAt: number; tag: number };
  expiresAt: number;
  /** The ids of the sender and of all clients that have acknowledged the message */
  receivedBy: Set<string>;
}

interface Connection {
  client: string;
  socket: WebSocket;
  topics: Set<string>;
  /** Messages that were sent but not acknowledged yet, by the id of the JSON-RPC call */
  unacknowledged: Map<number, StoredMessage>;
}

type Params = Record<'topic' | 'message' | 'pairingTopic' | 'sessionTopic', string> &
  Record<'sessionProposal' | 'sessionProposalResponse' | 'sessionSettlementRequest', string> & {
    topics: string[];
    tag: number;
    ttl?: number;
  };

const DEFAULT_TTL = 300;

/** A WalletConnect 2 relay: forwards encrypted messages by topic, and stores them for clients that are offline. */
export function relay(): SocketHandler {
  const connections = new Set<Connection>();
  let messages: StoredMessage[] = [];
  let lastCallId = Date.now() * 1000;

  const subscriptionId = ({ client }: Connection, topic: string) =>
    createHash('sha256')
      .update(topic + client)
      .digest('hex');

  function deliver() {
    messages = messages.filter(({ expiresAt }) => expiresAt > Date.now());
    for (const connection of connections) {
      for (const stored of messages) {
        const { data, receivedBy } = stored;
        if (!connection.topics.has(data.topic) || receivedBy.has(connection.client)) continue;
        if ([...connection.unacknowledged.values()].includes(stored)) continue;
        connection.unacknowledged.set(++lastCallId, stored);
        const params = { id: subscriptionId(connection, data.topic), data };
        send(connection, { id: lastCallId, method: 'irn_subscription', params });
      }
    }
  }

  function subscribe(connection: Connection, topic: string): string {
    connection.topics.add(topic);
    return subscriptionId(connection, topic);
  }

  function publish(
    connection: Connection,
    topic: string,
    message: string,
    tag: number,
    ttl = DEFAULT_TTL,
  ) {
    const publishedAt = Date.now();
    const data = { topic, message, publishedAt, tag };
    messages.push({
      data,
      expiresAt: publishedAt + ttl * 1000,
      receivedBy: new Set([connection.client]),
    });
    return true;
  }

  const methods: Record<string, (connection: Connection, params: Params) => unknown> = {
    irn_subscribe: (connection, { topic }) => subscribe(connection, topic),
    irn_batchSubscribe: (connection, { topics }) =>
      topics.map((topic) => subscribe(connection, topic)),
    irn_unsubscribe: (connection, { topic }) => (connection.topics.delete(topic), true),
    irn_publish: (connection, { topic, message, tag, ttl }) =>
      publish(connection, topic, message, tag, ttl),
    // Stored messages are sent after the subscription, as calls that the client acknowledges
    irn_batchFetchMessages: () => ({ messages: [], hasMore: false }),
    wc_proposeSession(connection, { pairingTopic, sessionProposal }) {
      subscribe(connection, pairingTopic);
      return publish(connection, pairingTopic, sessionProposal, 1100);
    },
    wc_approveSession(connection, params) {
      subscribe(connection, params.sessionTopic);
      publish(connection, params.pairingTopic, params.sessionProposalResponse, 1101);
      return publish(connection, params.sessionTopic, params.sessionSettlementRequest, 1102);
    },
  };

  function handleMessage(connection: Connection, text: string) {
    // Ids have 19 digits, which exceeds the precision of a number
    const { id, method, params } = JSON.parse(text.replace(/^\{"id":(\d{17,})/, '{"id":"$1"'));
    if (!method) {
      connection.unacknowledged.get(Number(id))?.receivedBy.add(connection.client);
      return void connection.unacknowledged.delete(Number(id));
    }
    if (!Object.hasOwn(methods, method)) {
      return send(connection, { id, error: { code: -32601, message: `No method ${method}` } });
    }
    send(connection, { id, result: methods[method]!(connection, params) });
    deliver();
  }

  return (socket, { query }) => {
    const client = readClientId(query.get('auth'));
    if (!client) return socket.close(3000, 'No token');
    const connection: Connection = { client, socket, topics: new Set(), unacknowledged: new Map() };
    connections.add(connection);
    socket.on('close', () => connections.delete(connection));
    socket.on('message', (text) => {
      try {
        handleMessage(connection, String(text));
      } catch {
        socket.close(1007, 'Not a call');
      }
    });
  };
}

const send = ({ socket }: Connection, message: object) =>
  socket.send(JSON.stringify({ ...message, jsonrpc: '2.0' }));

/** Returns the issuer of the client's JWT, or undefined if that issuer hasn't signed it. */
function readClientId(token: string | null): string | undefined {
  try {
    const [header, payload, signature] = token!.split('.');
    const { iss } = JSON.parse(Buffer.from(payload!, 'base64url').toString());
    const signed = Buffer.from(`${header}.${payload}`);
    return isSignedBy(publicKeyOf(iss), signed, Buffer.from(signature!, 'base64url'))
      ? iss
      : undefined;
  } catch {
    return undefined;
  }
}

const BASE58 = '123456789ABCDEFGHJKLMNPQRSTUVWXYZabcdefghijkmnopqrstuvwxyz';

/** Reads the key from an id like "did:key:z6Mk…", where it follows two bytes for its type. */
function publicKeyOf(id: string): Buffer {
  const digits = [...id.replace('did:key:z', '')].map((digit) => BigInt(BASE58.indexOf(digit)));
  const bytes = digits.reduce((sum, digit) => sum * 58n + digit, 0n).toString(16);
  return Buffer.from(bytes.slice(4), 'hex');
}
