import type { Chain } from '../chain/Chain.ts';
import { token } from '../tokens.ts';
import type { ChainEvent } from './events.ts';
import type { Notification } from './PushService.ts';
import type { Row } from './tables.ts';

type Transfer = Exclude<ChainEvent, { type: 'message' | 'key_registration' }>;

const short = (address: string) => `${address.slice(0, 6)}...${address.slice(-4)}`;

function decimal(amount: bigint, decimals: number): string {
  const digits = String(amount).padStart(decimals + 1, '0');
  const point = digits.length - decimals;
  return `${digits.slice(0, point)}.${digits.slice(point)}`.replace(/\.?0*$/, '');
}

function describe(event: Transfer, subscription: Row, chain: Chain) {
  const reaches = (amount: bigint, column: string) => amount >= BigInt(subscription[column]!);
  switch (event.type) {
    case 'zun_payment':
      return {
        type: 'payment',
        title: 'Payment received',
        what: `${decimal(event.amount, 6)} ZUN`,
        isWanted: subscription.notify_zun_payments && reaches(event.amount, 'min_zun_amount'),
      };
    case 'arc200_transfer': {
      const { decimals = 0, symbol = 'tokens' } = token(chain, event.contractId) ?? {};
      return {
        type: 'arc200',
        title: 'Tokens received',
        what: `${decimal(event.amount, decimals)} ${symbol}`,
        isWanted:
          subscription.notify_arc200_transfers && reaches(event.amount, 'min_arc200_amount'),
      };
    }
    case 'arc72_transfer':
      return {
        type: 'arc72',
        title: 'NFT received',
        what: `NFT #${event.tokenId}`,
        isWanted: subscription.notify_arc72_transfers,
      };
  }
}

/** What a contract is paid for its storage is a part of the transfer beside it, which is confirmed itself. */
const paysContract = (event: Transfer, chain: Chain) =>
  event.type === 'zun_payment' &&
  chain.ledger.apps.values().some(({ address }) => address === event.receiver);

/** What a subscription's preferences ask to be told of an event. A message's note is never passed on. */
export function notificationsFor(
  subscription: Row,
  event: ChainEvent,
  chain: Chain,
): Notification[] {
  const { sender, receiver } = event;
  const account = subscription.account_address;
  const isIncoming = receiver === account && sender !== account;
  if (event.type === 'key_registration' || (!isIncoming && sender !== account)) return [];

  if (event.type === 'message') {
    if (!isIncoming || !subscription.notify_messages || event.version !== 2) return [];
    const data = { type: 'message', sender, receiver };
    return [{ title: 'New message', body: `From ${short(sender)}`, channelId: 'messages', data }];
  }

  const { type, title, what, isWanted } = describe(event, subscription, chain);
  const common = { channelId: 'transactions', data: { type, sender, receiver } };
  if (isIncoming)
    return isWanted ? [{ ...common, title, body: `${what} from ${short(sender)}` }] : [];
  if (!subscription.notify_outgoing_confirmations || paysContract(event, chain)) return [];
  return [{ ...common, title: 'Transaction confirmed', body: `${what} to ${short(receiver)}` }];
}
