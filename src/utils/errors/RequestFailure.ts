/**
 * Why a request brought no whole answer. Browsers and phones word the same failure differently, so it is decided once,
 * where the request is made: `noConnection` (nobody was reached), `noAnswer` (our own limit ran out) or `cutShort` (the
 * answer broke off). An answer with an error status is no such failure.
 */
export type RequestFailureReason = 'noConnection' | 'noAnswer' | 'cutShort';

const MESSAGES: Record<RequestFailureReason, string> = {
  noConnection: 'No connection',
  noAnswer: 'No answer in time',
  cutShort: 'The answer broke off',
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
