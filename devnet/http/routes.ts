import type WebSocket from 'ws';

export interface Request {
  method: string;
  path: string;
  /** The decoded parameters in the path, which the route marks with a colon */
  params: Record<string, string>;
  query: URLSearchParams;
  headers: Record<string, string | string[] | undefined>;
  body: Uint8Array;
  /** Parses the body. Invalid JSON is answered with status 400. */
  json<T>(): T;
}

/** A response other than JSON with status 200. */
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

/** Handlers throw this to respond with the status and {"message": …}. */
export class HttpError extends Error {
  readonly status: number;

  constructor(status: number, message: string) {
    super(message);
    this.status = status;
  }
}

/** The returned value is sent as JSON, a `Reply` as it is. */
export type Handler = (request: Request) => unknown;
export type SocketHandler = (socket: WebSocket, request: Omit<Request, 'body' | 'json'>) => void;

/** Handlers by method and path, such as 'GET /lodan/account/:address' or 'WS /relay'. */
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

  /** Prefers the route with the fewest parameters. */
  find(method: string, path: string) {
    const requested = path.split('/');
    const matching = (this.#entries.get(`${method} ${requested.length}`) ?? []).filter(
      ({ parts }) => parts.every((part, i) => part.startsWith(':') || part === requested[i]),
    );
    const countParameters = ({ parts }: Entry) =>
      parts.filter((part) => part.startsWith(':')).length;
    const [entry] = matching.sort((a, b) => countParameters(a) - countParameters(b));
    if (!entry) return undefined;
    const params = Object.fromEntries(
      entry.parts.flatMap((part, i) =>
        part.startsWith(':') ? [[part.slice(1), decodeURIComponent(requested[i]!)]] : [],
      ),
    );
    return { handler: entry.handler, params };
  }
}
