import type { ClaimableItem } from '@/services/claims/claimableItem';
import { formatAddress } from '@/services/network/names/addressDisplay';
import { resolveLocale } from '@/utils/numbers/formatting';
import { formatExactly } from '@/utils/numbers/numberFormat';

/** Cut, never rounded up: zeros at the end say that more digits follow. */
export function formatTokenAmount(amount: bigint, decimals: number, limit = 6): string {
  const rest = String(amount % 10n ** BigInt(decimals)).padStart(decimals, '0');
  const places = Math.min(rest.replace(/0+$/, '').length, limit);
  const cut = amount / 10n ** BigInt(decimals - places);
  return formatExactly(cut, places, { minimum: places, maximum: places }, resolveLocale());
}

export const amountText = (item: ClaimableItem, limit?: number): string =>
  item.decimalsUnknown
    ? 'Unknown amount'
    : formatTokenAmount(item.amount, item.tokenDecimals, limit);

export const ownerText = (item: ClaimableItem): string =>
  item.ownerIlumoName ?? formatAddress(item.owner);

export const allowanceText = (item: ClaimableItem): string =>
  `${item.tokenName} from ${ownerText(item)}`;

/** Which of several claims hold the others up, and what can be done about it. */
export function refusalText(refused: readonly ClaimableItem[], reason: string): string {
  const names = refused.map((item) => `• ${allowanceText(item)}`).join('\n');
  const them = refused.length > 1 ? 'them' : 'it';
  return `${reason} This cannot be claimed:\n\n${names}\n\nHide ${them} in the list to claim the others.`;
}

/** What the list didn't know yet. */
export function changeText(
  before: readonly ClaimableItem[],
  now: readonly ClaimableItem[],
): string {
  const gone = before.filter(({ id }) => !now.some((item) => item.id === id));
  const names = gone.map((item) => `• ${allowanceText(item)}`).join('\n');
  if (gone.length === before.length) return `There is nothing left to claim:\n\n${names}`;
  const rest = 'What is shown now can be claimed.';
  return gone.length > 0
    ? `This can no longer be claimed:\n\n${names}\n\n${rest}`
    : `Another amount was approved. ${rest}`;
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
