import type { SuggestedParams } from 'algosdk';

import type { BuiltTransaction } from '@/services/transactions/types';

/** Base units, for one transaction. A busy network may ask for many times the usual fee, but no node for everything. */
const HIGHEST_FEE = 100_000n;
/** The same where no screen shows the fee. */
const HIGHEST_UNSEEN_FEE = 10_000n;
/** In place of a cost that was shown, to find out what to show. */
export const ANY_COST = 1_000_000n;
/** Bytes of a small transaction: what is built is checked again. */
const SMALL_SIZE = 250n;
/** Bytes of a signed call that moves a token, with the boxes it names. */
const TOKEN_CALL_SIZE = 700n;

/** More than the user was shown would have been paid. Nothing was signed. */
export class HigherFeeError extends Error {
  override readonly name = 'HigherFeeError';

  /** `cost`: what it takes now, in base units of the network's coin. */
  constructor(readonly cost: bigint) {
    super('The network is busy, and asks for a higher fee than the one shown. Nothing was sent.');
  }
}

/** More than anybody should be asked for, whatever a node says. Nothing was signed. */
export class UnusualFeeError extends Error {
  constructor() {
    super('The network asks for an unusually high fee at the moment. Try again later.');
  }
}

/**
 * A busy network asks for a fee by the byte. The codec counts them without the id of a group and the address
 * of another key, up to a third more, and the price can rise until a transaction arrives.
 */
export function withHeadroom(params: SuggestedParams): SuggestedParams {
  const fee = (BigInt(params.fee) * 3n + 1n) / 2n;
  assertUsualFee(largest(fee * SMALL_SIZE, BigInt(params.minFee)));
  return { ...params, fee };
}

/** Of a call that moves a token, before it is known which boxes it names. */
export function estimateCallFee({ fee, minFee }: SuggestedParams, note = ''): bigint {
  const size = TOKEN_CALL_SIZE + BigInt(new TextEncoder().encode(note).length);
  return largest(BigInt(fee) * size, BigInt(minFee));
}

const largest = (a: bigint, b: bigint) => (a > b ? a : b);

/** What a transfer takes besides what is sent: the fees and, in a group, the payment for a holder's place. */
export function costOf(built: BuiltTransaction): bigint {
  if (!built.transactions) return built.txn.fee;
  return built.transactions.reduce(
    (sum, { fee, payment }) => sum + fee + (payment?.amount ?? 0n),
    0n,
  );
}

/** `maxCost` is what the user was shown; without it no more than a little is paid unseen. */
export function assertCost(built: BuiltTransaction, maxCost?: number | bigint): void {
  const cost = costOf(built);
  if (maxCost === undefined) {
    for (const { fee } of built.transactions ?? [built.txn])
      assertUsualFee(fee, HIGHEST_UNSEEN_FEE);
  } else if (cost > maxCost) throw new HigherFeeError(cost);
}

export function assertUsualFee(fee: bigint, highest = HIGHEST_FEE): void {
  if (fee > highest) throw new UnusualFeeError();
}
