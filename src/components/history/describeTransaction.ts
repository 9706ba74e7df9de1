import type { IconName } from '@/components/ui/Icon';
import type { TransactionRecord } from '@/services/network/types';
import type { ThemeColors } from '@/theme/theme';

/** "neither": the account takes part in the transaction, but doesn't send or receive the amount. */
export type Direction = 'sent' | 'received' | 'neither';

/** A transfer of an account to itself counts as sent. */
export function directionOf(
  { from, to }: Pick<TransactionRecord, 'from' | 'to'>,
  address: string,
): Direction {
  if (!address) return 'neither';
  return from === address ? 'sent' : to === address ? 'received' : 'neither';
}

/** Shown because anyone can create a token with the name of the coin or of another token. */
export const tokenIdText = (assetId: number, isArc200?: boolean): string | undefined =>
  assetId ? `${isArc200 ? 'Contract' : 'Asset'} ID: ${assetId}` : undefined;

/** The transaction transfers nothing, and only changes who signs for the account. */
export const isOnlyRekeying = ({
  amount,
  rekeyTo,
}: {
  amount: bigint | number;
  rekeyTo?: string;
}): boolean => !!rekeyTo && !amount;

export const rekeyingLabel = ({ from, rekeyTo }: Pick<TransactionRecord, 'from' | 'rekeyTo'>) =>
  rekeyTo === from ? 'Own Key Back' : 'Rekeyed';

const callColor = '#8B5CF6';

const transferAppearance: Record<
  Direction,
  { icon: IconName; color: keyof ThemeColors; sign: string }
> = {
  sent: { icon: 'arrow-up', color: 'error', sign: '-' },
  received: { icon: 'arrow-down', color: 'success', sign: '+' },
  neither: { icon: 'swap-horizontal', color: 'text', sign: '' },
};

const transferLabels = { sent: 'Sent', received: 'Received', neither: 'Transfer' };

export interface TransactionAppearance {
  label: string;
  icon: IconName;
  color: string;
  /** Shown before the amount. Undefined if the transaction has no amount. */
  sign?: string;
}

/** How a history shows a transaction. */
export function describeTransaction(
  transaction: TransactionRecord,
  address: string,
  colors: ThemeColors,
): TransactionAppearance {
  const { type, from, to, amount } = transaction;
  if (isOnlyRekeying(transaction))
    return { label: rekeyingLabel(transaction), icon: 'key', color: colors.warning };
  if (type === 'application-call') return { label: 'App Call', icon: 'cube', color: callColor };
  if (type === 'asset-config') {
    return { label: 'Asset Config', icon: 'settings', color: colors.warning };
  }
  if (type === 'asset-transfer' && amount === 0n && from === to) {
    return { label: 'Opted In', icon: 'add', color: colors.primary };
  }
  const direction = directionOf(transaction, address);
  const { icon, color, sign } = transferAppearance[direction];
  return {
    label: transferLabels[direction],
    icon,
    color: colors[color],
    sign: amount === 0n ? '' : sign,
  };
}
