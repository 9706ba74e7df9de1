import type { ClaimableItem } from '@/services/claims/claimableItem';
import { formatAddress } from '@/services/network/names/addressDisplay';
import { resolveLocale } from '@/utils/numbers/formatting';
import { formatExactly } from '@/utils/numbers/numberFormat';

/** Truncated, never rounded up. Zeros at the end mean that more digits follow. */
export function formatTokenAmount(amount: bigint, decimals: number, limit = 6): string {
  const fraction = String(amount % 10n ** BigInt(decimals)).padStart(decimals, '0');
  const places = Math.min(fraction.replace(/0+$/, '').length, limit);
  const truncated = amount / 10n ** BigInt(decimals - places);
  return formatExactly(truncated, places, { minimum: places, maximum: places }, resolveLocale());
}

export const amountText = (item: ClaimableItem, limit?: number): string =>
  item.decimalsUnknown
    ? 'Unknown amount'
    : formatTokenAmount(item.amount, item.tokenDecimals, limit);

export const ownerText = (item: ClaimableItem): string =>
  item.ownerIlumoName ?? formatAddress(item.owner);

export const allowanceText = (item: ClaimableItem): string =>
  `${item.tokenName} from ${ownerText(item)}`;

/** Lists the claims that block the others, and suggests hiding them. */
export function refusalText(refused: readonly ClaimableItem[], reason: string): string {
  const names = refused.map((item) => `• ${allowanceText(item)}`).join('\n');
  const them = refused.length > 1 ? 'them' : 'it';
  return `${reason} This cannot be claimed:\n\n${names}\n\nHide ${them} in the list to claim the others.`;
}

/** Explains which of the claims have changed since the list was loaded. */
export function changeText(
  before: readonly ClaimableItem[],
  now: readonly ClaimableItem[],
): string {
  const removed = before.filter(({ id }) => !now.some((item) => item.id === id));
  const names = removed.map((item) => `• ${allowanceText(item)}`).join('\n');
  if (removed.length === before.length) return `There is nothing left to claim:\n\n${names}`;
  const hint = 'What is shown now can be claimed.';
  return removed.length > 0
    ? `This can no longer be claimed:\n\n${names}\n\n${hint}`
    : `Another amount was approved. ${hint}`;
}

export const tokenCount = (count: number): string => `${count} Token${count > 1 ? 's' : ''}`;

/** One item for each token, with the sum of its allowances, by ascending contract id. */
export function sumByToken(items: readonly ClaimableItem[]) {
  const sums = new Map<number, ClaimableItem & { sources: number }>();
  for (const item of items) {
    const sum = sums.get(item.contractId) ?? { ...item, amount: 0n, sources: 0 };
    const amount = sum.amount + item.amount;
    sums.set(item.contractId, { ...sum, amount, sources: sum.sources + 1 });
  }
  return [...sums.values()].sort((a, b) => a.contractId - b.contractId);
}
