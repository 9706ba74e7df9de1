import type { IconName } from '@/components/ui/Icon';
import type { RouteTransaction } from '@/navigation/transactionRoute';
import {
  KEY_REGISTRATION_PREFIX,
  MESSAGE_NOTE_PREFIX,
  MESSAGE_NOTE_PREFIX_V1,
} from '@/services/model/messagingConstants';
import type { ThemeColors } from '@/theme/theme';

/**
 * "self": the account sends the amount to itself, so nothing is moved. "neither": it takes part in the transaction, but
 * doesn't send or receive the amount.
 */
export type Direction = 'sent' | 'received' | 'self' | 'neither';

type Parties = Pick<RouteTransaction, 'from' | 'to'>;

export function directionOf({ from, to }: Parties, address: string): Direction {
  if (!address) return 'neither';
  if (from === address) return to === address ? 'self' : 'sent';
  return to === address ? 'received' : 'neither';
}

/** Shown because anyone can create a token with the name of the coin or of another token. */
export const tokenIdText = (assetId: number, isArc200?: boolean): string | undefined =>
  assetId ? `${isArc200 ? 'Contract' : 'Asset'} ID: ${assetId}` : undefined;

/** The transaction transfers nothing, and only changes who signs for the account. */
export const isOnlyRekeying = ({ amount, rekeyTo }: RouteTransaction): boolean =>
  !!rekeyTo && !amount;

const callColor = '#8B5CF6';

const directions: Record<Direction, TransactionAppearance & { color: keyof ThemeColors }> = {
  sent: { label: 'Sent', icon: 'arrow-up', color: 'error', sign: '-' },
  received: { label: 'Received', icon: 'arrow-down', color: 'success', sign: '+' },
  self: { label: 'Self', icon: 'swap-horizontal', color: 'text', sign: '' },
  neither: { label: 'Transfer', icon: 'swap-horizontal', color: 'text', sign: '' },
};

export interface TransactionAppearance {
  label: string;
  icon: IconName;
  color: string;
  /** Shown before the amount. Undefined if the transaction has no amount. */
  sign?: string;
}

/** How histories and the details of a transaction show it. */
export function describeTransaction(
  transaction: RouteTransaction,
  address: string,
  colors: ThemeColors,
): TransactionAppearance {
  const { type, amount, closes, rekeyTo, note } = transaction;
  const direction = directionOf(transaction, address);
  const appearance = { ...directions[direction], color: colors[directions[direction].color] };
  if (closes) appearance.label = type === 'payment' ? 'Account Closed' : 'Opted Out';
  if (rekeyTo) {
    const label = rekeyTo === address ? 'Own Key Back' : 'Rekeyed';
    const sign = amount ? appearance.sign : undefined;
    return { label, icon: 'key', color: colors.warning, sign };
  }
  if (amount) return appearance;

  if (type === 'application-call') return { label: 'App Call', icon: 'cube', color: callColor };
  if (type === 'asset-config') {
    return { label: 'Asset Config', icon: 'settings', color: colors.warning };
  }
  if (type === 'asset-transfer' && closes) {
    return { label: appearance.label, icon: 'remove', color: colors.primary };
  }
  if (type === 'asset-transfer' && direction === 'self') {
    return { label: 'Opted In', icon: 'add', color: colors.primary };
  }
  const message = type === 'payment' && messageLabel(note, direction);
  if (message) return { label: message, icon: 'chatbubble', color: colors.primary };
  return { ...appearance, sign: '' };
}

/** What a note contains if it says nothing to a reader, because it is encrypted or encoded. */
export function encodedNoteLabel(note = ''): string | undefined {
  if (isMessage(note)) return 'Encrypted message';
  return note.startsWith(KEY_REGISTRATION_PREFIX) ? 'Messaging key' : undefined;
}

const isMessage = (note: string) =>
  [MESSAGE_NOTE_PREFIX, MESSAGE_NOTE_PREFIX_V1].some((prefix) => note.startsWith(prefix));

function messageLabel(note = '', direction: Direction): string | undefined {
  if (isMessage(note)) return 'Message';
  const isRegistration = direction === 'self' && note.startsWith(KEY_REGISTRATION_PREFIX);
  return isRegistration ? 'Messaging Enabled' : undefined;
}
