import type { NetworkId } from '@/services/network/networks';
import { tokenKey } from './tokenLabels';
import type { TokenAmount, TransactionSummaryItem } from './types';

export interface Outflow {
  networkId?: NetworkId;
  amount: TokenAmount;
  /** The sum is not all: whatever is left of the token goes too. */
  takesTheRest: boolean;
}

/** What leaves the reviewing account in all, one sum for each token; and what it pays in fees. */
export function sumOutflow(items: readonly TransactionSummaryItem[]) {
  const sent = new Map<string, Outflow>();
  const fees = new Map<NetworkId | undefined, bigint>();
  for (const item of items) {
    const {
      isOwn,
      from,
      to,
      takenFrom = from,
      amount,
      takesTheRest = false,
      fee,
      networkId,
    } = item;
    if (!isOwn) continue;
    fees.set(networkId, (fees.get(networkId) ?? 0n) + fee);
    if (!amount || takenFrom !== from) continue;
    const moved = to === from ? 0n : amount.amount;
    if (!moved && !takesTheRest) continue;
    const key = tokenKey(amount.token, networkId);
    const before = sent.get(key);
    sent.set(key, {
      networkId,
      amount: { ...amount, amount: (before?.amount.amount ?? 0n) + moved },
      takesTheRest: takesTheRest || !!before?.takesTheRest,
    });
  }
  return { sent: [...sent.values()], fees: [...fees] };
}
