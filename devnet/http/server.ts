import { createServer } from 'node:http';
import type { IncomingMessage, ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { toJson } from './json.ts';
import { HttpError, Reply } from './routes.ts';
import type { Handler, Request, Router } from './routes.ts';

export interface RunningServer {
  port: number;
  close(): Promise<void>;
}

const CORS = {
  'Access-Control-Allow-Origin': '*',
  'Access-Control-Allow-Methods': '*',
  'Access-Control-Expose-Headers': '*',
  'Access-Control-Max-Age': '86400',
};

async function read(message: IncomingMessage): Promise<Uint8Array> {
  const chunks: Buffer[] = [];
  for await (const chunk of message) chunks.push(chunk as Buffer);
  return Buffer.concat(chunks);
}

async function answer(router: Router, message: IncomingMessage): Promise<Reply> {
  const url = new URL(message.url ?? '/', 'http://localhost');
  const method = message.method ?? 'GET';
  const body = await read(message);
  const found = router.find(method, url.pathname);
  if (!found) return failure(404, `Nothing answers ${method} ${url.pathname}`);
  const request: Request = {
    method,
    path: url.pathname,
    params: found.params,
    query: url.searchParams,
    headers: message.headers,
    body,
    json() {
      try {
        return JSON.parse(Buffer.from(body).toString());
      } catch {
        throw new HttpError(400, 'The body is not JSON');
      }
    },
  };
  try {
    const value = await (found.handler as Handler)(request);
    return value instanceof Reply
      ? value
      : new Reply(200, toJson(value ?? {}), { 'Content-Type': 'application/json' });
  } catch (error) {
    if (error instanceof HttpError) return failure(error.status, error.message);
    console.error(`${method} ${url.pathname}:`, error);
    return failure(500, (error as Error).message);
  }
}

const failure = (status: number, message: string) =>
  new Reply(status, toJson({ message }), { 'Content-Type': 'application/json' });

function send(response: ServerResponse, message: IncomingMessage, reply: Reply): void {
  const allowed = message.headers['access-control-request-headers'];
  response.writeHead(reply.status, {
    ...CORS,
    ...(allowed && { 'Access-Control-Allow-Headers': allowed }),
    ...reply.headers,
  });
  response.end(reply.body);
}

export async function serve(router: Router, port: number): Promise<RunningServer> {
  const server = createServer((message, response) => {
    if (message.method === 'OPTIONS') return send(response, message, new Reply(204, ''));
    answer(router, message).then(
      (reply) => send(response, message, reply),
      () => response.destroy(),
    );
  });
  await new Promise<void>((resolve, reject) => {
    server.once('error', reject);
    server.listen(port, '127.0.0.1', resolve);
  });
  return {
    port: (server.address() as AddressInfo).port,
    close: () =>
      new Promise((resolve) => {
        server.close(() => resolve());
        server.closeAllConnections();
      }),
  };
}
