import type WebSocket from 'ws';

export interface Request {
  method: string;
  path: string;
  /** The parts of the path that the route names with a colon, decoded */
  params: Record<string, string>;
  query: URLSearchParams;
  headers: Record<string, string | string[] | undefined>;
  body: Uint8Array;
  /** The body read as JSON; a body that is none is refused with status 400 */
  json<T>(): T;
}

/** An answer that is not just JSON with status 200. */
export class Reply {
  readonly status: number;
  readonly body: string | Uint8Array;
  readonly headers: Record<string, string>;

  constructor(status: number, body: string | Uint8Array, headers: Record<string, string> = {}) {
    this.status = status;
    this.body = body;
    this.headers = headers;
  }
}

/** Thrown by a handler: answered with this status and {"message": …}. */
export class HttpError extends Error {
  readonly status: number;

  constructor(status: number, message: string) {
    super(message);
    this.status = status;
  }
}

/** Answers a request: any value becomes JSON (big integers as numbers), a Reply goes out as it is. */
export type Handler = (request: Request) => unknown;
export type SocketHandler = (socket: WebSocket, request: Omit<Request, 'body' | 'json'>) => void;

/** Routes by method and path, such as 'GET /lodan/account/:address' or 'WS /relay'. */
export interface Routes {
  [route: `${'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE'} ${string}`]: Handler;
  [route: `WS ${string}`]: SocketHandler;
}

interface Entry {
  parts: string[];
  handler: Handler | SocketHandler;
}

export class Router {
  readonly #entries = new Map<string, Entry[]>();

  add(routes: Routes): void {
    for (const [route, handler] of Object.entries(routes) as [string, Handler | SocketHandler][]) {
      const [method, path] = route.split(' ') as [string, string];
      const parts = path.split('/');
      const key = `${method} ${parts.length}`;
      this.#entries.set(key, [...(this.#entries.get(key) ?? []), { parts, handler }]);
    }
  }

  /** Fixed parts win over named ones. */
  find(method: string, path: string) {
    const asked = path.split('/');
    const matching = (this.#entries.get(`${method} ${asked.length}`) ?? []).filter(({ parts }) =>
      parts.every((part, i) => part.startsWith(':') || part === asked[i]),
    );
    const named = ({ parts }: Entry) => parts.filter((part) => part.startsWith(':')).length;
    const [entry] = matching.sort((a, b) => named(a) - named(b));
    if (!entry) return undefined;
    const params = Object.fromEntries(
      entry.parts.flatMap((part, i) =>
        part.startsWith(':') ? [[part.slice(1), decodeURIComponent(asked[i]!)]] : [],
      ),
    );
    return { handler: entry.handler, params };
  }
}
