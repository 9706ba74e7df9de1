// Expo replaces `fetch` on phones. Its own half runs here as it is; this is the native one, which lies differently on
// each system (expo/android/…/fetch/*.kt, expo/ios/Expo/Fetch/*.swift).
import { type ClientRequest, type IncomingMessage, request, STATUS_CODES } from 'node:http';
import { Platform } from 'react-native';

const isAndroid = Platform.OS === 'android';
const { SharedObject } = globalThis.expo;

interface RequestInit {
  headers: [string, string][];
  method: string;
}

/** The native modules answer from a queue of their own, never at once. */
const later = () => new Promise((resolve) => setImmediate(resolve));

/** Of at most 64 kB each, about 25 MB. */
const MOST_CHUNKS = 400;

class NativeResponse extends SharedObject {
  head?: IncomingMessage;
  /** Settles when the body has ended, whichever way. */
  ended?: Promise<void>;
  error?: Error;
  private readonly chunks: Buffer[] = [];

  receive(head: IncomingMessage): void {
    this.head = head;
    head.on('data', (chunk) => {
      if (this.chunks.length < MOST_CHUNKS) this.chunks.push(chunk); // as patches/expo has it
    });
    this.ended = new Promise((resolve) => {
      head.on('end', resolve);
      head.on('error', () => {
        this.error ??= new Error('The network connection was lost.');
        resolve();
      });
    });
  }

  get _rawHeaders() {
    return Object.entries(this.head?.headers ?? {}).map(([name, value]) => [name, String(value)]);
  }
  get status() {
    return this.head?.statusCode ?? -1;
  }
  get statusText() {
    const text = STATUS_CODES[this.status] ?? '';
    return isAndroid ? text : this.status === 200 ? 'no error' : text.toLowerCase();
  }
  get url() {
    return '';
  }
  get redirected() {
    return false;
  }

  async arrayBuffer(): Promise<ArrayBuffer> {
    await this.ended;
    await later();
    if (this.error && !isAndroid) throw this.error;
    // Android forgets the error, and gives what has come
    return Uint8Array.from(Buffer.concat(this.chunks)).buffer;
  }

  async text(): Promise<string> {
    return Buffer.from(await this.arrayBuffer()).toString();
  }
}

class NativeRequest extends SharedObject {
  private call?: ClientRequest;
  private fail?: (error: Error) => void;

  constructor(private readonly response: NativeResponse) {
    super();
  }

  async start(url: string, { headers, method }: RequestInit, body: Uint8Array | null) {
    await later();
    await new Promise<void>((resolve, reject) => {
      this.fail = reject;
      const { hostname } = new URL(url);
      this.call = request(url, { method, headers: Object.fromEntries(headers) }, (head) => {
        this.response.receive(head);
        resolve();
      });
      // No time limit: neither system has one
      this.call.on('error', () =>
        reject(
          new Error(
            isAndroid
              ? `Unable to resolve host "${hostname}": No address associated with hostname`
              : 'The Internet connection appears to be offline.',
          ),
        ),
      );
      this.call.end(body ?? undefined);
    });
  }

  async cancel() {
    await later();
    const error = new Error('Fetch request has been canceled');
    this.response.error = error;
    this.fail?.(error);
    this.call?.destroy();
  }
}

globalThis.expo.modules.ExpoFetchModule = { NativeRequest, NativeResponse };
// eslint-disable-next-line @typescript-eslint/no-require-imports -- it looks for the native half while it loads
globalThis.fetch = require('expo/fetch').fetch;
