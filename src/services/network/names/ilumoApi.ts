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

/** The rows of the name service's response. With `allowNotFound` a 404 response counts as one without rows. */
export async function requestNameRows(
  path: string,
  failure: string,
  options: { allowNotFound: boolean },
): Promise<NameRow[]> {
  const response = await getWithRetry(`${endpoints.ilumo}${path}`, DEFAULT_REQUEST_SETTINGS);
  if (response.status === 404 && options.allowNotFound) return [];
  if (!response.ok) throw new IlumoApiError(`${failure}: ${response.statusText}`, response.status);

  const body = response.json() as { results?: unknown } | unknown[] | null;
  const rows = Array.isArray(body) ? body : body?.results;
  return Array.isArray(rows) ? rows.filter((row) => typeof row === 'object' && row) : [];
}

/** Logs an error response of the service as a warning, and any other failure as an error. */
export function reportNameFailure(text: string, error: unknown): void {
  if (error instanceof IlumoApiError) console.warn('Ilumo API error:', error.message);
  else console.error(text, error);
}
