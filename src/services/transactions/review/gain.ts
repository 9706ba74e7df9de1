import type { Review } from './reviewTransactions';
import type { TokenAmount, TransactionSummaryItem } from './types';

/** What the account gets by a group that the wallet itself has built. */
export interface Gain {
  amounts: TokenAmount[];
  /** The chain rejects the whole group if less arrives. */
  isMinimum: boolean;
}

/**
 * The least that a guarded group adds to the account's balance of a token: what the account must own at its end and
 * what it pays, minus what it had `before`. Undefined if no transaction at the end of the group enforces that.
 */
export function guaranteedGain(
  { items, costs }: Pick<Review, 'items' | 'costs'>,
  before: { tokenId: number; amount: bigint },
): Gain | undefined {
  const isBought = ({ token }: TokenAmount) => token.id === before.tokenId;
  // The wallet's own guard is the last one
  const guard = items.findLast((item) => item.isBalanceGuard && isBought(item.amount!));
  if (!guard) return undefined;
  const { amount: required, token } = guard.amount!;
  const cost = costs.find(({ networkId }) => networkId === guard.networkId);
  const sent = cost?.sent.find(isBought)?.amount ?? 0n;
  const fee = token.kind === 'native' ? (cost?.fee ?? 0n) : 0n;
  return { amounts: [{ token, amount: required + sent + fee - before.amount }], isMinimum: true };
}

/** What the account takes for itself from others who allow it, added up by token. */
export function claimedGain(items: readonly TransactionSummaryItem[]): Gain {
  const sums = new Map<number, TokenAmount>();
  for (const { isOwn, from, to, takenFrom, amount: claimed } of items) {
    if (!isOwn || !takenFrom || to !== from || !claimed) continue;
    const { token, amount } = claimed;
    sums.set(token.id, { token, amount: amount + (sums.get(token.id)?.amount ?? 0n) });
  }
  return { amounts: [...sums.values()], isMinimum: false };
}
