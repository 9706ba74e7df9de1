import { findCause } from './errorCauses';

/**
 * Why a request got no complete response: the server was not reached (`noConnection`), our time limit ran out
 * (`timeout`), or the connection broke during the response (`truncated`). Browsers and phones report these with
 * different errors, so `platform/http` translates them. A response with an error status is not a `RequestFailure`.
 */
export type RequestFailureReason = 'noConnection' | 'timeout' | 'truncated';

const MESSAGES: Record<RequestFailureReason, string> = {
  noConnection: 'No connection',
  timeout: 'No answer in time',
  truncated: 'The answer broke off',
};

export class RequestFailure extends Error {
  override readonly name = 'RequestFailure';

  constructor(
    readonly reason: RequestFailureReason,
    options?: ErrorOptions,
  ) {
    super(MESSAGES[reason], options);
  }
}

/** Whether a request that got no complete response is the cause, so that a retry may help. */
export const isRequestFailure = (error: unknown): boolean => !!findCause(error, RequestFailure);
