import type { NetworkId } from '@/services/network/networks';
import { tokenKey } from './tokenLabels';
import type { TokenAmount, TransactionSummaryItem } from './types';

export interface Outflow {
  networkId?: NetworkId;
  amount: TokenAmount;
}

/** What leaves the reviewing account in all, one sum for each token; and what it pays in fees. */
export function sumOutflow(items: readonly TransactionSummaryItem[]) {
  const sent = new Map<string, Outflow>();
  const fees = new Map<NetworkId | undefined, bigint>();
  for (const { isOwn, from, to, takenFrom = from, amount, fee, networkId } of items) {
    if (!isOwn) continue;
    fees.set(networkId, (fees.get(networkId) ?? 0n) + fee);
    if (!amount?.amount || takenFrom !== from || to === from) continue;
    const key = tokenKey(amount.token, networkId);
    const before = sent.get(key)?.amount.amount ?? 0n;
    sent.set(key, { networkId, amount: { ...amount, amount: before + amount.amount } });
  }
  return { sent: [...sent.values()], fees: [...fees] };
}
