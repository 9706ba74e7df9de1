// Simulates the native part of Expo's `fetch`, which hides different errors on each system (see
// expo/android/…/fetch/*.kt and expo/ios/Expo/Fetch/*.swift). The JavaScript part is the original.
import { type ClientRequest, type IncomingMessage, request, STATUS_CODES } from 'node:http';

interface RequestInit {
  headers: [string, string][];
  method: string;
}

/** Native modules always respond asynchronously. */
const nextTick = () => new Promise((resolve) => setImmediate(resolve));

/** Of up to 64 kB each, so about 25 MB. */
const MAX_CHUNKS = 400;

type Constructor = new () => object;

/** `whileRunning` never resolves once the app has ended. */
export function createNativeFetch(
  os: string,
  Base: Constructor,
  whileRunning: <T>(work: Promise<T>) => Promise<T> = (work) => work,
) {
  const isAndroid = os === 'android';

  class NativeResponse extends Base {
    /** Not called `headers`, as the subclass in `expo/fetch` has a getter of that name. */
    message?: IncomingMessage;
    /** Resolves when the body has ended, even by an error. */
    ended?: Promise<void>;
    error?: Error;
    private readonly chunks: Buffer[] = [];

    receive(head: IncomingMessage): void {
      this.message = head;
      head.on('data', (chunk) => {
        if (this.chunks.length < MAX_CHUNKS) this.chunks.push(chunk); // the limit of patches/expo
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
      return Object.entries(this.message?.headers ?? {}).map(([name, value]) => [
        name,
        String(value),
      ]);
    }
    get status() {
      return this.message?.statusCode ?? -1;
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
      await whileRunning(Promise.resolve(this.ended));
      await nextTick();
      if (this.error && !isAndroid) throw this.error;
      // Android ignores the error and returns the incomplete body
      return Uint8Array.from(Buffer.concat(this.chunks)).buffer;
    }

    // The subclass in `expo/fetch` has an `arrayBuffer` of its own, which would refuse a second call
    async text(): Promise<string> {
      return Buffer.from(await NativeResponse.prototype.arrayBuffer.call(this)).toString();
    }

    /** The real one can also send the body in parts. */
    async startStreaming(): Promise<Uint8Array> {
      return new Uint8Array(await NativeResponse.prototype.arrayBuffer.call(this));
    }
  }

  class NativeRequest extends Base {
    private call?: ClientRequest;
    private fail?: (error: Error) => void;

    constructor(private readonly response: NativeResponse) {
      super();
    }

    async start(url: string, { headers, method }: RequestInit, body: Uint8Array | null) {
      await nextTick();
      const answer = new Promise<void>((resolve, reject) => {
        this.fail = reject;
        const { hostname } = new URL(url);
        this.call = request(url, { method, headers: Object.fromEntries(headers) }, (head) => {
          this.response.receive(head);
          resolve();
        });
        // Like both systems, without a timeout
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
      await whileRunning(answer);
    }

    async cancel() {
      await nextTick();
      const error = new Error('Fetch request has been canceled');
      this.response.error = error;
      this.fail?.(error);
      this.call?.destroy();
    }
  }

  return { NativeRequest, NativeResponse };
}
