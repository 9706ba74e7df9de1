import type { IconName } from '@/components/ui/Icon';
import type { TransactionRecord } from '@/services/network/types';
import type { ThemeColors } from '@/theme/theme';

/** Neither: the account has part in the transaction, but nothing of the amount is or was its own. */
export type Direction = 'sent' | 'received' | 'neither';

/** What an account sends to itself counts as sent. */
export function directionOf(
  { from, to }: Pick<TransactionRecord, 'from' | 'to'>,
  address: string,
): Direction {
  if (!address) return 'neither';
  return from === address ? 'sent' : to === address ? 'received' : 'neither';
}

/** Anybody can call a token what the coin is called: only its id tells them apart. */
export const tokenIdText = (assetId: number, isArc200?: boolean): string | undefined =>
  assetId ? `${isArc200 ? 'Contract' : 'Asset'} ID: ${assetId}` : undefined;

/** Nothing moves: all that changes is who signs for the account. */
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
  /** Before the amount; absent where the transaction moves nothing. */
  sign?: string;
}

/** What a history says a transaction is. */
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
