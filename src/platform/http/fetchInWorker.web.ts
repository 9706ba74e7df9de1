import { LONGEST_ANSWER } from './fetchBytes';
import { fetchText, type TextAnswer, type TextRequest } from './fetchText';
import { assertNetworkAllowed } from './offline';
import { startWorker } from '@/platform/runtime/startWorker';
import { RequestFailure, type RequestFailureReason } from '@/utils/errors/RequestFailure';

const WORK = `const bounded = () => {
  let length = 0;
  return new TransformStream({
    transform(part, stream) {
      length += part.length;
      if (length > ${LONGEST_ANSWER}) stream.error(new Error('The answer is too long'));
      else stream.enqueue(part);
    },
  });
};
onmessage = async ({ data: { id, url, headers, timeout } }) => {
  const signal = AbortSignal.timeout(timeout);
  let failure = 'noConnection';
  try {
    const response = await fetch(url, { headers, signal });
    failure = 'cutShort';
    const { ok, status, statusText } = response;
    const text = await new Response(response.body.pipeThrough(bounded())).text();
    postMessage({ id, answer: { ok, status, statusText, text } });
  } catch {
    postMessage({ id, failure: signal.aborted ? 'noAnswer' : failure });
  }
};`;

interface Reply {
  id: number;
  answer?: TextAnswer;
  failure?: RequestFailureReason;
}

type Fetch = (request: TextRequest) => Promise<TextAnswer>;

let send: Fetch | undefined;

/**
 * For requests that come in thousands. Made by the page itself they would keep it busy for seconds, and
 * clearing away what is left of them would stop it for several frames.
 */
export const fetchInWorker: Fetch = async (request) => {
  await assertNetworkAllowed();
  return (send ??= open())(request);
};

function open(): Fetch {
  const worker = startWorker(WORK);
  if (!worker) return fetchText;
  const waiting = new Map<number, (reply?: Reply) => void>();
  let lastId = 0;

  worker.onmessage = ({ data }: MessageEvent<Reply>) => waiting.get(data.id)?.(data);
  // That a worker is forbidden may be told only later
  worker.onerror = () => {
    send = fetchText;
    for (const settle of waiting.values()) settle();
  };

  return async (request) => {
    const id = ++lastId;
    const reply = await new Promise<Reply | undefined>((settle) => {
      waiting.set(id, settle);
      worker.postMessage({ id, ...request });
    });
    waiting.delete(id);
    if (!reply) return fetchText(request);
    if (!reply.answer) throw new RequestFailure(reply.failure ?? 'noConnection');
    return reply.answer;
  };
}
