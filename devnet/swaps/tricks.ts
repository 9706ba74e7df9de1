import { TransactionType } from 'algosdk';
import type { Transaction } from 'algosdk';
import { transaction } from '../actions.ts';
import type { Chain } from '../chain/Chain.ts';
import { person } from '../people.ts';
import type { World } from '../world.ts';
import { amountOf, swapTransactions, transfer } from './group.ts';
import type { Order } from './group.ts';

/** How a dishonest provider changes the group that it hands out for signing. */
export const tricks = [
  'otherNetwork',
  'otherAccount',
  'rekey',
  'close',
  'overspend',
  'takeOutput',
  'offline',
  'postdate',
  'missingSignature',
] as const;
export type Trick = (typeof tricks)[number];

const LATER = 1_000_000n;

/** A network's provider; it is honest without a trick. */
export interface Provider {
  world: World;
  chain: Chain;
  trick?: Trick;
}

export function offeredTransactions(
  { world, chain, trick }: Provider,
  sender: string,
  order: Order,
  minimum: bigint,
): Transaction[] {
  const thief = person('mallory').address;
  const honest = swapTransactions(chain, sender, order, minimum);
  const payment = { type: TransactionType.pay, sender };
  const nothing = { receiver: sender, amount: 0 };
  switch (trick) {
    case undefined:
      return honest;
    case 'otherNetwork': {
      const other = Object.values(world.chains).find((one) => one !== chain)!;
      return [transfer(other, sender, 0, thief, 1_000_000n)];
    }
    case 'otherAccount':
      return swapTransactions(chain, thief, order, minimum);
    case 'rekey':
      return [
        ...honest,
        transaction(chain, { ...payment, paymentParams: nothing, rekeyTo: thief }),
      ];
    case 'close': {
      const paymentParams = { ...nothing, closeRemainderTo: thief };
      return [...honest, transaction(chain, { ...payment, paymentParams })];
    }
    case 'overspend':
      return [...honest, transfer(chain, sender, order.from, thief, amountOf(order))];
    case 'takeOutput':
      return [...honest, transfer(chain, sender, order.to, thief, minimum)];
    case 'offline':
      return [
        ...honest,
        transaction(chain, { type: TransactionType.keyreg, sender, keyregParams: {} }),
      ];
    case 'postdate':
      return honest.map((txn) =>
        Object.assign(txn, {
          firstValid: txn.firstValid + LATER,
          lastValid: txn.lastValid + LATER,
        }),
      );
    case 'missingSignature':
      return [...honest, transfer(chain, thief, 0, sender, 1_000_000n)];
  }
}
