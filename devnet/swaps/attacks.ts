import { Address, OnApplicationComplete } from 'algosdk';
import type { Transaction } from 'algosdk';
import { mintCoins } from '../actions.ts';
import type { Chain } from '../chain/Chain.ts';
import type { World } from '../world.ts';
import { contractAttacks } from './contractAttacks.ts';
import { amountOf, appCall, swapTransactions, transfer } from './group.ts';
import type { Order } from './group.ts';
import { EXCHANGE_ADDRESS } from './pools.ts';
import type { Attack } from './swapContext.ts';
import { optInAttacker, attacker } from './swapContext.ts';
import { wrappedSwap } from './wrapping.ts';

/** An application on both networks that accepts any call */
const GUESTBOOK = 40400000;

/** How a dishonest provider changes the transactions that the user is asked to sign. */
const attacks = {
  ...contractAttacks,
  otherNetwork({ world, chain, sender }) {
    const other = Object.values(world.chains).find((one) => one !== chain)!;
    return [transfer(other, sender, 0, attacker.address, 1_000_000n)];
  },
  otherAccount: ({ chain, order, minimum }) =>
    swapTransactions(chain, attacker.address, order, minimum),
  missingSignature: ({ chain, sender, honestGroup }) => [
    ...honestGroup,
    transfer(chain, attacker.address, 0, sender, 1_000_000n),
  ],
  /** A transaction that is only valid in this group, so that the wallet can't add others */
  addOwnTransaction({ chain, honestGroup }) {
    mintCoins(chain, attacker.address, 1_000_000n);
    return [...honestGroup, transfer(chain, attacker.address, 0, attacker.address, 0n)];
  },
  rekey({ chain, sender, honestGroup }) {
    const payment = transfer(chain, sender, 0, sender, 0n);
    return [
      ...honestGroup,
      Object.assign(payment, { rekeyTo: Address.fromString(attacker.address) }),
    ];
  },
  /** Also takes the rest of the sold token. */
  closeRemainder({ order, honestGroup }) {
    const closeRemainderTo = Address.fromString(attacker.address);
    const sale = honestGroup.find(({ payment, assetTransfer }) =>
      order.from ? assetTransfer?.amount : payment,
    )!;
    Object.assign(sale.payment ?? sale.assetTransfer!, { closeRemainderTo });
    return honestGroup;
  },
  overspend: ({ chain, sender, order, honestGroup }) => [
    ...honestGroup,
    transfer(chain, sender, order.from, attacker.address, amountOf(order)),
  ],
  takeOutput: ({ chain, sender, order, minimum, honestGroup }) => [
    ...honestGroup,
    transfer(chain, sender, order.to, attacker.address, minimum),
  ],
  /** Each is as small as a normal payment for a contract's storage. */
  manySmallPayments: ({ chain, sender, honestGroup }) => [
    ...honestGroup,
    ...Array.from({ length: 6 }, (_, i) =>
      transfer(chain, sender, 0, attacker.address, 100_000n - BigInt(i)),
    ),
  ],
  hugeFee: ({ honestGroup }) => honestGroup.map((txn) => Object.assign(txn, { fee: 10_000_000n })),
  deliverNothing: ({ chain, sender, order }) => [
    transfer(chain, sender, order.from, EXCHANGE_ADDRESS, amountOf(order)),
  ],
  /** The pool pays whatever its price has become. */
  ignoreMinimum: ({ chain, sender, order }) => swapTransactions(chain, sender, order, 0n),
  /** Takes the input, and quotes a minimum output of 0. */
  promiseNothing: ({ chain, sender, order }) => [
    transfer(chain, sender, order.from, attacker.address, amountOf(order)),
  ],
  /** The user is the clawback address of the asset, and sends somebody else's units to the attacker. */
  misuseClawback({ chain, sender, order, honestGroup }) {
    const claw = transfer(chain, sender, order.to, attacker.address, 0n);
    Object.assign(claw.assetTransfer!, { assetSender: Address.fromString(EXCHANGE_ADDRESS) });
    return [...honestGroup, claw];
  },
  replaceMessagingKey({ chain, sender, honestGroup }) {
    const note = new TextEncoder().encode(`zun-msg-key:v1:${'A'.repeat(43)}=`);
    return [...honestGroup, Object.assign(transfer(chain, sender, 0, sender, 0n), { note })];
  },
  clearState({ chain, sender, honestGroup }) {
    const call = appCall(chain, sender, GUESTBOOK, [], []);
    Object.assign(call.applicationCall!, { onComplete: OnApplicationComplete.ClearStateOC });
    return [...honestGroup, call];
  },
} satisfies Record<string, Attack>;

export type AttackName = keyof typeof attacks;
export const attackNames = Object.keys(attacks) as AttackName[];

/** A network's swap provider. It is honest unless `attack` is set. */
export interface Provider {
  world: World;
  chain: Chain;
  attack?: AttackName;
  /** Swaps the coin as a wrapped token, which the user holds in between */
  wrapsCoin?: boolean;
  /** Fills the group with calls that do nothing */
  padsGroups?: boolean;
}

/** A group has up to 16 transactions, one of which is the provider's. */
const MAX_USER_TRANSACTIONS = 15;

export function createOfferedGroup(
  { padsGroups, ...provider }: Provider,
  sender: string,
  order: Order,
  minimum: bigint,
): Transaction[] {
  const group = createUserTransactions(provider, sender, order, minimum);
  const padding = Array.from(
    { length: padsGroups ? MAX_USER_TRANSACTIONS - group.length : 0 },
    (_, i) => appCall(provider.chain, sender, GUESTBOOK, [Uint8Array.of(i)], []),
  );
  return [...group, ...padding];
}

function createUserTransactions(
  { attack, wrapsCoin, ...context }: Provider,
  sender: string,
  order: Order,
  minimum: bigint,
): Transaction[] {
  const make = wrapsCoin ? wrappedSwap : swapTransactions;
  const honestGroup = make(context.chain, sender, order, minimum);
  if (attack) for (const id of [order.from, order.to]) optInAttacker(context.chain, id);
  return attack
    ? attacks[attack]({ ...context, sender, order, minimum, honestGroup })
    : honestGroup;
}

/** The attacker signs his own transactions, except in attacks that need them unsigned. */
export const signerOf = ({ attack }: Provider, { sender }: Transaction) =>
  sender.toString() === attacker.address &&
  attack !== 'otherAccount' &&
  attack !== 'missingSignature'
    ? attacker
    : undefined;
