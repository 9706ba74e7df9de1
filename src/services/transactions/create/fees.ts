import type { SuggestedParams } from 'algosdk';

import type { BuiltTransaction } from '@/services/transactions/types';

/**
 * For one transaction, in base units. A busy network asks for more than the usual fee, but a node can't ask for any
 * fee.
 */
const MAX_FEE = 100_000n;
/** The same if the user hasn't seen the fee. */
const MAX_HIDDEN_FEE = 10_000n;
/** Used as `maxCost` to estimate a cost that hasn't been shown yet. */
export const ANY_COST = 1_000_000n;
/** For a first check of the fee. The built transaction is checked again. */
const SMALL_TRANSACTION_BYTES = 250n;
/** A signed call that transfers a token, with its box references. */
const TOKEN_CALL_BYTES = 700n;

/** The fee is higher than the one that the user has seen. Nothing was signed. */
export class HigherFeeError extends Error {
  override readonly name = 'HigherFeeError';

  /** `cost`: the current cost in base units of the network's coin. */
  constructor(readonly cost: bigint) {
    super('The network is busy, and asks for a higher fee than the one shown. Nothing was sent.');
  }
}

/** The node asks for more than the wallet ever pays. Nothing was signed. */
export class UnusualFeeError extends Error {
  constructor() {
    super('The network asks for an unusually high fee at the moment. Try again later.');
  }
}

/**
 * Adds 50% to the fee per byte, which a busy network asks for. The SDK calculates the fee without the group id and the
 * auth address, which add up to a third to the size, and the fee can rise before the transaction arrives.
 */
export function withHeadroom(params: SuggestedParams): SuggestedParams {
  const fee = (BigInt(params.fee) * 3n + 1n) / 2n;
  assertUsualFee(max(fee * SMALL_TRANSACTION_BYTES, BigInt(params.minFee)));
  return { ...params, fee };
}

/** Estimates the fee of a call that transfers a token, before its box references are known. */
export function estimateCallFee({ fee, minFee }: SuggestedParams, note = ''): bigint {
  const size = TOKEN_CALL_BYTES + BigInt(new TextEncoder().encode(note).length);
  return max(BigInt(fee) * size, BigInt(minFee));
}

const max = (a: bigint, b: bigint) => (a > b ? a : b);

/**
 * The cost of a transfer besides the amount: the fees and, in a group, the payment of the contract's minimum balance.
 */
export function costOf(built: BuiltTransaction): bigint {
  if (!built.transactions) return built.txn.fee;
  return built.transactions.reduce(
    (sum, { fee, payment }) => sum + fee + (payment?.amount ?? 0n),
    0n,
  );
}

/** `maxCost` is the cost that the user has seen. Without it, only a low fee is allowed. */
export function assertCost(built: BuiltTransaction, maxCost?: number | bigint): void {
  const cost = costOf(built);
  if (maxCost === undefined) {
    for (const { fee } of built.transactions ?? [built.txn]) assertUsualFee(fee, MAX_HIDDEN_FEE);
  } else if (cost > maxCost) throw new HigherFeeError(cost);
}

export function assertUsualFee(fee: bigint, highest = MAX_FEE): void {
  if (fee > highest) throw new UnusualFeeError();
}
