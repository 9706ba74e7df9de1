/** A node's refusal of a transaction, with the same message as a real node. */
export class Refusal extends Error {
  override name = 'Refusal';
}
