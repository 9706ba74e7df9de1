import { fetchText } from '@/platform/http/fetchText';
import { ResponseTooLarge } from '@/platform/http/readBodyUpTo';
import { parseCompleteJson, retryIfTruncated } from '@/platform/http/truncatedResponses';
import { errorMessage } from '@/utils/errors/errorMessage';
import { parseJsonExact } from '@/utils/json/parseJsonExact';

export interface RequestSettings {
  /** Milliseconds that one attempt may take, its whole answer included. */
  timeout: number;
  retryAttempts: number;
  /** Milliseconds of waiting after the first attempt; twice as long after the second, and so on. */
  retryDelay: number;
  headers?: Record<string, string>;
}

export const DEFAULT_REQUEST_SETTINGS: Readonly<RequestSettings> = {
  timeout: 10_000,
  retryAttempts: 3,
  retryDelay: 1_000,
};

/** An outside service that failed; each service has a subclass. */
export class ServiceError extends Error {
  constructor(
    message: string,
    /** The HTTP status, when the service answered with an error. */
    readonly status?: number,
    options?: ErrorOptions,
  ) {
    super(message, options);
  }
}

export interface Service {
  /** As the log calls it. */
  name: string;
  Failure: new (...args: ConstructorParameters<typeof ServiceError>) => ServiceError;
}

export interface HttpResponse {
  ok: boolean;
  status: number;
  statusText: string;
  /** Fails when the text is not JSON. Integers beyond 2^53 are `bigint`s. */
  json(): unknown;
}

/**
 * Gets an address until it answers, whatever the status; after the last failed attempt it fails with
 * that attempt's failure.
 */
export async function getWithRetry(
  url: string,
  settings: RequestSettings,
  onRetry: (attempt: number, error: unknown) => void = () => {},
): Promise<HttpResponse> {
  for (let attempt = 1; ; attempt++) {
    try {
      return await retryIfTruncated(() => getOnce(url, settings));
    } catch (error) {
      if (attempt >= settings.retryAttempts || error instanceof ResponseTooLarge) throw error;
      onRetry(attempt, error);
      await new Promise((resolve) => setTimeout(resolve, settings.retryDelay * attempt));
    }
  }
}

/** The JSON that a service answers; every failure is the service's own. */
export async function getJson(
  url: string,
  settings: RequestSettings,
  service: Service,
  texts: { failure: string; log?: string },
): Promise<unknown> {
  const answer = await getWithRetry(url, settings, (attempt, error) =>
    console.warn(
      `${service.name} attempt ${attempt} failed, retrying in ${settings.retryDelay}ms:`,
      errorMessage(error),
    ),
  ).catch((error) => {
    const message = `All ${settings.retryAttempts} attempts failed. Last error: ${errorMessage(error)}`;
    throw new service.Failure(message, undefined, { cause: error });
  });
  if (!answer.ok) {
    throw new service.Failure(`${texts.failure}: ${answer.statusText}`, answer.status);
  }
  try {
    return answer.json();
  } catch (error) {
    if (texts.log) console.error(texts.log, error);
    throw new service.Failure(`Network error: ${errorMessage(error)}`, undefined, { cause: error });
  }
}

async function getOnce(url: string, { timeout, headers }: RequestSettings): Promise<HttpResponse> {
  const { ok, status, statusText, text } = await fetchText({
    url,
    headers: { Accept: 'application/json', 'Content-Type': 'application/json', ...headers },
    timeout,
  });
  const parse = () => parseCompleteJson(text, parseJsonExact);
  const isObject = ok && /^\s*[[{]/.test(text);
  const body = isObject ? parse() : undefined; // at once, so that half an answer is asked for again
  return {
    ok,
    status,
    statusText: statusText || `HTTP ${status}`, // HTTP/2 has no status texts
    json: () => body ?? parse(),
  };
}
