import { MAX_RESPONSE_BYTES } from './fetchBytes';
import { fetchText, type TextResponse, type TextRequest } from './fetchText';
import { assertNetworkAllowed } from './offline';
import { startWorker } from '@/platform/runtime/startWorker';
import { RequestFailure, type RequestFailureReason } from '@/utils/errors/RequestFailure';

const WORKER_SCRIPT = `const limitLength = () => {
  let length = 0;
  return new TransformStream({
    transform(chunk, stream) {
      length += chunk.length;
      if (length > ${MAX_RESPONSE_BYTES}) stream.error(new Error('The answer is too long'));
      else stream.enqueue(chunk);
    },
  });
};
onmessage = async ({ data: { id, url, headers, timeout } }) => {
  const signal = AbortSignal.timeout(timeout);
  let failure = 'noConnection';
  try {
    const response = await fetch(url, { headers, signal });
    failure = 'truncated';
    const { ok, status, statusText } = response;
    const text = await new Response(response.body.pipeThrough(limitLength())).text();
    postMessage({ id, response: { ok, status, statusText, text } });
  } catch {
    postMessage({ id, failure: signal.aborted ? 'timeout' : failure });
  }
};`;

interface Reply {
  id: number;
  response?: TextResponse;
  failure?: RequestFailureReason;
}

type Fetch = (request: TextRequest) => Promise<TextResponse>;

let send: Fetch | undefined;

/**
 * For thousands of requests in a row. On the page's own thread they, and the garbage collection after them, would block
 * the screen.
 */
export const fetchInWorker: Fetch = async (request) => {
  await assertNetworkAllowed();
  return (send ??= startFetchWorker())(request);
};

function startFetchWorker(): Fetch {
  const worker = startWorker(WORKER_SCRIPT);
  if (!worker) return fetchText;
  const pending = new Map<number, (reply?: Reply) => void>();
  let lastId = 0;

  worker.onmessage = ({ data }: MessageEvent<Reply>) => pending.get(data.id)?.(data);
  // Some browsers report only now that workers are not allowed
  worker.onerror = () => {
    send = fetchText;
    for (const settle of pending.values()) settle();
  };

  return async (request) => {
    const id = ++lastId;
    const reply = await new Promise<Reply | undefined>((settle) => {
      pending.set(id, settle);
      worker.postMessage({ id, ...request });
    });
    pending.delete(id);
    if (!reply) return fetchText(request);
    if (!reply.response) throw new RequestFailure(reply.failure ?? 'noConnection');
    return reply.response;
  };
}
