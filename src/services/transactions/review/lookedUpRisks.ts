import { getNetworkDisplayName, type NetworkId } from '@/services/network/networks';
import { RateLimit } from '@/services/network/node/rateLimit';
import { isOwnButOutOfReach } from '@/services/secure/spendingWarnings';
import { withTimeLimit } from '@/utils/async/withTimeLimit';
import { findCallRisk, RISK_TIMEOUT_MS } from './calledTokens';
import type { Risk, TransactionSummaryItem } from './types';

/** Risks that the transactions themselves don't tell, by what was looked up. Undefined where there is none. */
export type LookedUpRisks = ReadonlyMap<string, Risk | undefined>;

type Lookup = [key: string, find: (rateLimit: RateLimit) => Promise<Risk | undefined>];

function lookupsFor(item: TransactionSummaryItem): Lookup[] {
  const { isOwn, networkId, from, calledContract, paidAccounts = [] } = item;
  if (!isOwn || !networkId) return [];
  const lookups = paidAccounts.map((address): Lookup => [
    `${networkId} ${address}`,
    () => findPaymentRisk(address, networkId),
  ]);
  if (calledContract)
    lookups.push([
      `${networkId} ${from} ${calledContract}`,
      (rateLimit) => findCallRisk({ from, networkId, calledContract }, rateLimit),
    ]);
  return lookups;
}

export async function lookUpRisks(
  items: readonly TransactionSummaryItem[],
): Promise<LookedUpRisks> {
  const lookups = new Map(items.flatMap(lookupsFor));
  const rateLimit = new RateLimit();
  return new Map(
    await Promise.all(
      Array.from(lookups, async ([key, find]) => [key, await find(rateLimit)] as const),
    ),
  );
}

/** Adds to each item the risks that were found for it. */
export const withLookedUpRisks = (
  items: readonly TransactionSummaryItem[],
  found: LookedUpRisks,
): TransactionSummaryItem[] =>
  items.map((item) => {
    const risks = lookupsFor(item).flatMap(([key]) => found.get(key) ?? []);
    return risks.length > 0 ? { ...item, risks: [...item.risks, ...risks] } : item;
  });

/** What `lookUpRisks` looks up. Empty if nothing. */
export const listLookups = (items: readonly TransactionSummaryItem[]): string =>
  [...new Map(items.flatMap(lookupsFor)).keys()].join();

/** The address is shown with the user's own name for it, so nothing else would tell. */
async function findPaymentRisk(address: string, networkId: NetworkId): Promise<Risk | undefined> {
  if (!(await withTimeLimit(isOwnButOutOfReach(address, networkId), RISK_TIMEOUT_MS)))
    return undefined;
  return {
    title: 'Goes to an account that you can’t spend from',
    explanation: `On ${getNetworkDisplayName(networkId)}, no key of this wallet can move what arrives at your account:`,
    address,
    threatens: 'assets',
  };
}
