/*
 * Decides what a subscription is told about a chain event. Key registrations and events that do
 * not involve the subscribed account drop out first, then messages are handled on their own, and
 * the remaining transfers get a title and amount text that depend on their kind. Direction
 * matters: incoming transfers obey the settings of their kind, outgoing ones the single switch for
 * confirmations.
 */
import type { Chain } from '../chain/Chain.ts';
import { token } from '../tokens.ts';
import type { ChainEvent } from './events.ts';
import type { Notification } from './PushService.ts';
import type { Row } from './tables.ts';

type Transfer = Exclude<ChainEvent, { type: 'message' | 'key_registration' }>;

const short = (address: string) => `${address.slice(0, 6)}...${address.slice(-4)}`;

function decimal(amount: bigint, decimals: number): string {
  // Padding gives small amounts a digit before the point: 5 with 6 decimals becomes 0000005 and
  // then 0.000005.
  const digits = String(amount).padStart(decimals + 1, '0');
  const point = digits.length - decimals;
  // Cuts trailing zeros after the point: 2500000 with 6 decimals goes from 2.500000 to 2.5. With 0
  // decimals the bare point shields the integer's zeros, so 150 becomes '150.' and then 150.
  return `${digits.slice(0, point)}.${digits.slice(point)}`.replace(/\.?0*$/, '');
}

function describe(event: Transfer, subscription: Row, chain: Chain) {
  // Minimums are inclusive and in the smallest unit. BigInt throws on a fraction, so the column
  // must hold whole numbers.
  const isAtLeast = (amount: bigint, column: string) => amount >= BigInt(subscription[column]!);
  switch (event.type) {
    case 'zun_payment':
      return {
        type: 'payment',
        title: 'Payment received',
        amountText: `${decimal(event.amount, 6)} ZUN`,
        isEnabled: subscription.notify_zun_payments && isAtLeast(event.amount, 'min_zun_amount'),
      };
    case 'arc200_transfer': {
      const { decimals = 0, symbol = 'tokens' } = token(chain, event.contractId) ?? {};
      return {
        type: 'arc200',
        title: 'Tokens received',
        amountText: `${decimal(event.amount, decimals)} ${symbol}`,
        isEnabled:
          subscription.notify_arc200_transfers && isAtLeast(event.amount, 'min_arc200_amount'),
      };
    }
    case 'arc72_transfer':
      return {
        type: 'arc72',
        title: 'NFT received',
        amountText: `NFT #${event.tokenId}`,
        isEnabled: subscription.notify_arc72_transfers,
      };
  }
}

/** Payments for a contract's storage belong to a token transfer, which gets its own notification. */
const isPaymentToContract = (event: Transfer, chain: Chain) =>
  event.type === 'zun_payment' &&
  chain.ledger.apps.values().some(({ address }) => address === event.receiver);

/** The notifications that a subscription gets for an event. They never contain the text of a message. */
export function notificationsFor(
  subscription: Row,
  event: ChainEvent,
  chain: Chain,
): Notification[] {
  const { sender, receiver } = event;
  const account = subscription.account_address;
  // A transfer to oneself is not incoming; it goes on as outgoing, since the sender matches.
  const isIncoming = receiver === account && sender !== account;
  if (event.type === 'key_registration' || (!isIncoming && sender !== account)) return [];

  if (event.type === 'message') {
    // Version 1 messages are recorded by the back end but cause no notification, and neither do
    // the account's own messages.
    if (!isIncoming || !subscription.notify_messages || event.version !== 2) return [];
    const data = { type: 'message', sender, receiver };
    return [{ title: 'New message', body: `From ${short(sender)}`, channelId: 'messages', data }];
  }

  const { type, title, amountText, isEnabled } = describe(event, subscription, chain);
  const common = { channelId: 'transactions', data: { type, sender, receiver } };
  if (isIncoming)
    return isEnabled ? [{ ...common, title, body: `${amountText} from ${short(sender)}` }] : [];
  // isEnabled is ignored for outgoing transfers, so an outgoing payment below min_zun_amount is
  // still confirmed.
  if (!subscription.notify_outgoing_confirmations || isPaymentToContract(event, chain)) return [];
  return [
    { ...common, title: 'Transaction confirmed', body: `${amountText} to ${short(receiver)}` },
  ];
}
