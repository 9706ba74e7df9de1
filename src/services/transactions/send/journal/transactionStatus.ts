/**
 * What is known of a transaction. The same words are used from the node's answer to the screen:
 *
 * - unknown: a node may have received it
 * - refused: a node has refused it, and none is known to have it
 * - pending: a node has accepted it, and may still drop it
 * - confirmed: it is on the chain
 * - expired: the chain can't confirm it any more
 *
 * Only the chain ends a transaction, so the first three can still change into any other. A refusal ends nothing: phones
 * repeat a request by themselves if its connection breaks, and then a node may refuse what another one has accepted.
 */
export type TransactionStatus = 'unknown' | 'refused' | 'pending' | 'confirmed' | 'expired';

/** Whether it can still be confirmed. */
export const isOpen = ({ status }: { status: TransactionStatus }) =>
  status !== 'confirmed' && status !== 'expired';
