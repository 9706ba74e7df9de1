/*
 * Runs the devnet's HTTP server on the loopback address and spoils responses on demand. A request
 * other than a preflight first takes a matching fault, which may end it early. Otherwise a handler
 * found by the router produces a Reply, which the fault may change before it is written out. The
 * subclasses of Reply hold no data of their own; they tell the writing step to cut the body off or
 * to repeat it. The state is fetched anew for each request, so a reset takes effect without a
 * restart.
 */
import { createServer } from 'node:http';
import type { IncomingMessage, ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { Readable, pipeline } from 'node:stream';
import { setTimeout as sleep } from 'node:timers/promises';
import type { Faults } from './faults.ts';
import { toJson } from './json.ts';
import { HttpError, Reply } from './routes.ts';
import type { Handler, Request, Router } from './routes.ts';
import { acceptSockets } from './sockets.ts';

export interface ServerState {
  router: Router;
  faults: Faults;
}

export interface RunningServer {
  port: number;
  close(): Promise<void>;
}

const json = (status: number, value: unknown) =>
  new Reply(status, toJson(value), { 'Content-Type': 'application/json' });

async function readBody(message: IncomingMessage): Promise<Uint8Array> {
  const chunks: Buffer[] = [];
  for await (const chunk of message) chunks.push(chunk as Buffer);
  return Buffer.concat(chunks);
}

/**
 * An empty body counts as {}, so a POST without one gives its handler an object with no fields
 * instead of status 400.
 */
function parseJson(body: Uint8Array) {
  try {
    return JSON.parse(Buffer.from(body).toString() || '{}');
  } catch {
    throw new HttpError(400, 'The body is not JSON');
  }
}

async function handle(router: Router, message: IncomingMessage, url: URL): Promise<Reply> {
  const method = message.method!;
  const body = await readBody(message);
  // Node omits the body in the response to HEAD
  const found = router.find(method === 'HEAD' ? 'GET' : method, url.pathname);
  if (!found) return json(404, { message: `Nothing answers ${method} ${url.pathname}` });
  const request: Request = {
    method,
    path: url.pathname,
    params: found.params,
    query: url.searchParams,
    headers: message.headers,
    body,
    json: () => parseJson(body),
  };
  try {
    // The await has to stay inside the try, or the rejection of an async handler would bypass the
    // JSON error answers below.
    const value = await (found.handler as Handler)(request);
    return value instanceof Reply ? value : json(200, value ?? {});
  } catch (error) {
    if (error instanceof HttpError) return json(error.status, { message: error.message });
    console.error(`${method} ${url.pathname}:`, error);
    return json(500, { message: (error as Error).message });
  }
}

/** Undefined when the connection should end without a response. */
async function respond(site: ServerState, message: IncomingMessage): Promise<Reply | undefined> {
  const url = new URL(message.url!, 'http://localhost');
  // Taken once per request, because taking uses up one of the fault's times. 'dropped' and
  // 'status' return before the handler runs, so they leave the world unchanged, while with
  // 'responseLost' the handler has done its work although the client hears nothing.
  const fault = site.faults.take(message.method!, url.pathname);
  if (fault?.kind === 'dropped') return undefined;
  if (fault?.kind === 'status')
    return json(fault.status, { message: fault.message ?? 'Injected fault' });
  if (fault?.kind === 'slow') await sleep(fault.ms);
  const reply = await handle(site.router, message, url);
  if (fault?.kind === 'responseLost') return undefined;
  if (fault?.kind === 'garbled') {
    const half = reply.body.slice(0, reply.body.length / 2);
    return new Reply(reply.status, Buffer.concat([Buffer.from(half), GARBAGE]), reply.headers);
  }
  if (fault?.kind === 'altered')
    return new Reply(reply.status, changeFields(reply.body, fault.fields), reply.headers);
  if (fault?.kind === 'endless') return new EndlessReply(reply.status, reply.body, reply.headers);
  if (fault?.kind === 'truncated')
    return new TruncatedReply(reply.status, reply.body, reply.headers);
  return reply;
}

/** Only half of the body is sent. */
class TruncatedReply extends Reply {}

/** The body is repeated forever. */
class EndlessReply extends Reply {}

/**
 * Works on the text instead of parsed JSON, so large integers in other fields keep all their
 * digits. A field is replaced wherever it occurs: with amount set to 0, {"amount":5,"id":7}
 * becomes {"amount":0,"id":7}. The replacement is a function because a $ in a replacement string
 * can have a special meaning.
 */
const changeFields = (body: string | Uint8Array, fields: Record<string, unknown>): string =>
  Object.entries(fields).reduce(
    (json, [field, value]) =>
      json.replace(
        new RegExp(`"${field}":\\s*("[^"]*"|[^,\\]}]+)`, 'g'),
        () => `"${field}":${JSON.stringify(value)}`,
      ),
    Buffer.from(body).toString(),
  );

const GARBAGE = Buffer.from('\u0000<!-- oops');

function send(message: IncomingMessage, response: ServerResponse, reply: Reply): void {
  const body = Buffer.from(reply.body);
  // Content-Length comes last, so the reply's own headers cannot override it. A truncated reply
  // announces its full length, which lets the client notice that half is missing. An endless one
  // has no length to announce.
  response.writeHead(reply.status, {
    'Access-Control-Allow-Origin': '*',
    'Access-Control-Allow-Methods': 'GET, POST, PUT, PATCH, DELETE, OPTIONS',
    'Access-Control-Allow-Headers': message.headers['access-control-request-headers'] ?? '*',
    'Access-Control-Expose-Headers': '*',
    'Access-Control-Max-Age': '86400',
    ...reply.headers,
    ...(!(reply instanceof EndlessReply) && { 'Content-Length': body.length }),
  });
  if (reply instanceof EndlessReply)
    return void pipeline(Readable.from(repeat(body)), response, () => undefined);
  if (!(reply instanceof TruncatedReply)) return void response.end(body);
  // The socket is destroyed in the callback, after the half has been written, since doing it at
  // once could lose that half too.
  response.write(body.subarray(0, body.length / 2), () => message.socket.destroy());
}

function* repeat(body: Uint8Array) {
  // A block has 65,536 bytes, and a longer body is cut to that. An empty body has nothing to
  // repeat, so spaces are sent.
  const part = Buffer.alloc(1 << 16, body.length > 0 ? body : ' ');
  for (;;) yield part;
}

export async function startServer(site: () => ServerState, port: number): Promise<RunningServer> {
  const server = createServer(async (message, response) => {
    // Preflights are answered before any fault is taken, so they do not use up its times.
    if (message.method === 'OPTIONS') return send(message, response, new Reply(204, ''));
    const reply = await respond(site(), message).catch(() => undefined);
    if (reply) send(message, response, reply);
    else message.socket.destroy();
  });
  server.keepAliveTimeout = 120_000; // long, so that no client reuses a connection just when it closes
  const endSockets = acceptSockets(server, site);
  await new Promise<void>((resolve, reject) => {
    server.once('error', reject);
    server.listen(port, '127.0.0.1', resolve);
  });
  return {
    port: (server.address() as AddressInfo).port,
    close: () =>
      new Promise((resolve) => {
        // The callback runs only when all connections have ended, hence the two calls after it.
        // closeAllConnections does not cover upgraded connections, so the WebSockets are ended
        // separately.
        server.close(() => resolve());
        server.closeAllConnections();
        endSockets();
      }),
  };
}
