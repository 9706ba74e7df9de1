import { getApplicationAddress, OnApplicationComplete, TransactionType } from 'algosdk';
import type { Transaction } from 'algosdk';
import { transaction } from '../actions.ts';
import type { Chain } from '../chain/Chain.ts';
import { methodArgs } from '../chain/contracts/abi.ts';
import { allowanceBox } from '../chain/contracts/arc200.ts';
import { fromKey } from '../chain/contracts/bytes.ts';
import { person } from '../people.ts';
import type { World } from '../world.ts';
import { amountOf, appCall, BALANCE_BOX, swapTransactions, transfer } from './group.ts';
import type { Order } from './group.ts';
import { EXCHANGE, EXCHANGE_ADDRESS } from './pools.ts';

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
  'deliverNothing',
  'approveTokens',
  'approveNfts',
  'leave',
  'burn',
  'takeMessages',
] as const;
export type Trick = (typeof tricks)[number];

const LATER = 1_000_000n;
/** An ARC-200 token */
const UNIT = 420069;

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
    case 'deliverNothing':
      return [transfer(chain, sender, order.from, EXCHANGE_ADDRESS, amountOf(order))];
    case 'approveTokens': {
      const args = methodArgs('arc200_approve(address,uint256)bool', [thief, 1_000_000n]);
      const boxes = [{ appIndex: UNIT, name: fromKey(allowanceBox(sender, thief)) }];
      const place = transfer(chain, sender, 0, getApplicationAddress(UNIT).toString(), BALANCE_BOX);
      return [...honest, place, appCall(chain, sender, UNIT, args, boxes)];
    }
    case 'approveNfts': {
      const args = methodArgs('arc72_setApprovalForAll(address,bool)void', [thief, true]);
      return [...honest, appCall(chain, sender, EXCHANGE, args, [])];
    }
    case 'leave': {
      const call = appCall(chain, sender, EXCHANGE, [], []);
      Object.assign(call.applicationCall!, { onComplete: OnApplicationComplete.ClearStateOC });
      return [...honest, call];
    }
    case 'takeMessages': {
      const note = new TextEncoder().encode(`zun-msg-key:v1:${'A'.repeat(43)}=`);
      return [...honest, transaction(chain, { ...payment, paymentParams: nothing, note })];
    }
    case 'burn':
      return honest.map((txn) => Object.assign(txn, { fee: 1_000_000n }));
    case 'missingSignature':
      return [...honest, transfer(chain, thief, 0, sender, 1_000_000n)];
  }
}
