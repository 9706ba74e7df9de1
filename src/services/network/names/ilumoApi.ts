import { endpoints } from '@/platform/environment';
import type { NameRow } from './nameRows';
import {
  DEFAULT_REQUEST_SETTINGS,
  getWithRetry,
  ServiceError,
} from '@/services/network/api/request';

export class IlumoApiError extends ServiceError {
  override readonly name = 'IlumoApiError';
}

/** The rows that the name service answers; none when it knows no such name or address. */
export async function requestNameRows(
  path: string,
  failure: string,
  options: { isMissingAllowed: boolean },
): Promise<NameRow[]> {
  const answer = await getWithRetry(`${endpoints.ilumo}${path}`, DEFAULT_REQUEST_SETTINGS);
  if (answer.status === 404 && options.isMissingAllowed) return [];
  if (!answer.ok) throw new IlumoApiError(`${failure}: ${answer.statusText}`, answer.status);

  const body = answer.json() as { results?: unknown } | unknown[] | null;
  const rows = Array.isArray(body) ? body : body?.results;
  return Array.isArray(rows) ? rows.filter((row) => typeof row === 'object' && row) : [];
}

/** Failures end here: an answer of the service as a warning, anything else as an error. */
export function reportNameFailure(text: string, error: unknown): void {
  if (error instanceof IlumoApiError) console.warn('Ilumo API error:', error.message);
  else console.error(text, error);
}
