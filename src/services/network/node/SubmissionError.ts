/**
 * A transaction that was not accepted, as far as anyone knows: "refused" by the node, or "unanswered", after which it
 * may still turn out to have been taken. Sending the same bytes again finds out and can't pay twice.
 */
export class SubmissionError extends Error {
  override readonly name = 'SubmissionError';

  constructor(
    message: string,
    readonly code: 'refused' | 'unanswered',
    readonly transactionId: string,
    options?: ErrorOptions,
  ) {
    super(message, options);
  }
}
