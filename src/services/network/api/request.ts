import { fetchText } from '@/platform/http/fetchText';
import { ResponseTooLarge } from '@/platform/http/readBodyUpTo';
import { parseCompleteJson, retryIfTruncated } from '@/platform/http/truncatedResponses';
import { errorMessage } from '@/utils/errors/errorMessage';
import { parseJsonExact } from '@/utils/json/parseJsonExact';

export interface RequestSettings {
  /** Milliseconds until an attempt must have its complete response. */
  timeout: number;
  retryAttempts: number;
  /** Milliseconds to wait after the first attempt. Twice as long after the second, three times after the third. */
  retryDelay: number;
  headers?: Record<string, string>;
  /** The largest accepted response, if it should be less than usual. */
  maxBytes?: number;
}

export const DEFAULT_REQUEST_SETTINGS: Readonly<RequestSettings> = {
  timeout: 10_000,
  retryAttempts: 3,
  retryDelay: 1_000,
};

/** The failure of an external service. Each service has its own subclass. */
export class ServiceError extends Error {
  constructor(
    message: string,
    /** The HTTP status of an error response. */
    readonly status?: number,
    options?: ErrorOptions,
  ) {
    super(message, options);
  }
}

export interface Service {
  /** Used in log messages. */
  name: string;
  Failure: new (...args: ConstructorParameters<typeof ServiceError>) => ServiceError;
}

export interface HttpResponse {
  ok: boolean;
  status: number;
  statusText: string;
  /** Throws when the text is not JSON. Integers beyond 2^53 become `bigint`s. */
  json(): unknown;
}

/** Retries until there is a response. An error status is a response too. Rejects with the error of the last attempt. */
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

/** The JSON of a service's response. Every failure is thrown as the service's own error. */
export async function getJson(
  url: string,
  settings: RequestSettings,
  service: Service,
  texts: { failure: string; log?: string },
): Promise<unknown> {
  const response = await getWithRetry(url, settings, (attempt, error) =>
    console.warn(
      `${service.name} attempt ${attempt} failed, retrying in ${settings.retryDelay}ms:`,
      errorMessage(error),
    ),
  ).catch((error) => {
    const message = `All ${settings.retryAttempts} attempts failed. Last error: ${errorMessage(error)}`;
    throw new service.Failure(message, undefined, { cause: error });
  });
  if (!response.ok) {
    throw new service.Failure(`${texts.failure}: ${response.statusText}`, response.status);
  }
  try {
    return response.json();
  } catch (error) {
    if (texts.log) console.error(texts.log, error);
    throw new service.Failure(`Network error: ${errorMessage(error)}`, undefined, { cause: error });
  }
}

async function getOnce(
  url: string,
  { headers, timeout, maxBytes }: RequestSettings,
): Promise<HttpResponse> {
  const { ok, status, statusText, text } = await fetchText({
    url,
    headers: { Accept: 'application/json', 'Content-Type': 'application/json', ...headers },
    timeout,
    maxBytes,
  });
  const parse = () => parseCompleteJson(text, parseJsonExact);
  const isObject = ok && /^\s*[[{]/.test(text);
  const body = isObject ? parse() : undefined; // parsed here, so that a truncated response is requested again
  return {
    ok,
    status,
    statusText: statusText || `HTTP ${status}`, // HTTP/2 has no status texts
    json: () => body ?? parse(),
  };
}
