/**
 * A submission that failed. "refused": the node rejected the transaction. "unanswered": there was no usable response,
 * so the node may have accepted it. Submitting the same bytes again is safe, as a transaction is confirmed only once.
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
