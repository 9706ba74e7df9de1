import { fetchText, type TextAnswer, type TextRequest } from './fetchText';
import { startWorker } from '@/platform/runtime/startWorker';

const WORK = `onmessage = async ({ data: { id, url, headers, timeout } }) => {
  try {
    const response = await fetch(url, { headers, signal: AbortSignal.timeout(timeout) });
    const { ok, status, statusText } = response;
    postMessage({ id, answer: { ok, status, statusText, text: await response.text() } });
  } catch (error) {
    postMessage({ id, failure: error.message });
  }
};`;

interface Reply {
  id: number;
  answer?: TextAnswer;
  failure?: string;
}

type Fetch = (request: TextRequest) => Promise<TextAnswer>;

let send: Fetch | undefined;

/**
 * For requests that come in thousands. Made by the page itself they would keep it busy for seconds, and
 * clearing away what is left of them would stop it for several frames.
 */
export const fetchAside: Fetch = (request) => (send ??= open())(request);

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
    if (!reply.answer) throw new Error(reply.failure);
    return reply.answer;
  };
}
