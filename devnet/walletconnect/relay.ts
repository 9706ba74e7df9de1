import { createHash } from 'node:crypto';
import type WebSocket from 'ws';
import type { SocketHandler } from '../http/routes.ts';

interface Letter {
  data: { topic: string; message: string; publishedAt: number; tag: number };
  expiresAt: number;
  /** By client, which outlives its sockets: the sender, and those who have confirmed it */
  knownTo: Set<string>;
}

interface Line {
  client: string;
  socket: WebSocket;
  topics: Set<string>;
  /** Sent and not yet confirmed, by the id of the call */
  underway: Map<number, Letter>;
}

type Params = Record<'topic' | 'message' | 'pairingTopic' | 'sessionTopic', string> &
  Record<'sessionProposal' | 'sessionProposalResponse' | 'sessionSettlementRequest', string> & {
    topics: string[];
    tag: number;
    ttl?: number;
  };

const DEFAULT_TTL = 300;

/** A WalletConnect 2 relay: it passes sealed messages on by topic, and keeps them for absent peers. */
export function relay(): SocketHandler {
  const lines = new Set<Line>();
  let letters: Letter[] = [];
  let lastCall = Date.now() * 1000;

  const subscriptionId = ({ client }: Line, topic: string) =>
    createHash('sha256')
      .update(topic + client)
      .digest('hex');

  function deliver() {
    letters = letters.filter(({ expiresAt }) => expiresAt > Date.now());
    for (const line of lines) {
      for (const letter of letters) {
        const { data, knownTo } = letter;
        if (!line.topics.has(data.topic) || knownTo.has(line.client)) continue;
        if ([...line.underway.values()].includes(letter)) continue;
        line.underway.set(++lastCall, letter);
        const params = { id: subscriptionId(line, data.topic), data };
        send(line, { id: lastCall, method: 'irn_subscription', params });
      }
    }
  }

  function subscribe(line: Line, topic: string): string {
    line.topics.add(topic);
    return subscriptionId(line, topic);
  }

  function publish(line: Line, topic: string, message: string, tag: number, ttl = DEFAULT_TTL) {
    const publishedAt = Date.now();
    const data = { topic, message, publishedAt, tag };
    letters.push({ data, expiresAt: publishedAt + ttl * 1000, knownTo: new Set([line.client]) });
    return true;
  }

  const methods: Record<string, (line: Line, params: Params) => unknown> = {
    irn_subscribe: (line, { topic }) => subscribe(line, topic),
    irn_batchSubscribe: (line, { topics }) => topics.map((topic) => subscribe(line, topic)),
    irn_unsubscribe: (line, { topic }) => (line.topics.delete(topic), true),
    irn_publish: (line, { topic, message, tag, ttl }) => publish(line, topic, message, tag, ttl),
    // What is kept goes out after the subscription, as calls that the client confirms
    irn_batchFetchMessages: () => ({ messages: [], hasMore: false }),
    wc_proposeSession(line, { pairingTopic, sessionProposal }) {
      subscribe(line, pairingTopic);
      return publish(line, pairingTopic, sessionProposal, 1100);
    },
    wc_approveSession(line, params) {
      subscribe(line, params.sessionTopic);
      publish(line, params.pairingTopic, params.sessionProposalResponse, 1101);
      return publish(line, params.sessionTopic, params.sessionSettlementRequest, 1102);
    },
  };

  function hear(line: Line, text: string) {
    // Ids have 19 digits, more than a number holds
    const { id, method, params } = JSON.parse(text.replace(/^\{"id":(\d{17,})/, '{"id":"$1"'));
    if (!method) {
      line.underway.get(Number(id))?.knownTo.add(line.client);
      return void line.underway.delete(Number(id));
    }
    if (!Object.hasOwn(methods, method)) {
      return send(line, { id, error: { code: -32601, message: `No method ${method}` } });
    }
    send(line, { id, result: methods[method]!(line, params) });
    deliver();
  }

  return (socket, { query }) => {
    const client = clientOf(query.get('auth'));
    if (!client) return socket.close(3000, 'No token');
    const line: Line = { client, socket, topics: new Set(), underway: new Map() };
    lines.add(line);
    socket.on('close', () => lines.delete(line));
    socket.on('message', (text) => {
      try {
        hear(line, String(text));
      } catch {
        socket.close(1007, 'Not a call');
      }
    });
  };
}

const send = ({ socket }: Line, message: object) =>
  socket.send(JSON.stringify({ ...message, jsonrpc: '2.0' }));

/** The issuer of the client's token. Its signature is not checked. */
function clientOf(token: string | null): string | undefined {
  try {
    return JSON.parse(Buffer.from(token!.split('.')[1]!, 'base64url').toString()).iss;
  } catch {
    return undefined;
  }
}
