/** A transaction that a node refuses, in a node's words. */
export class Refusal extends Error {
  override name = 'Refusal';
}
