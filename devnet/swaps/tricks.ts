import { Address, OnApplicationComplete } from 'algosdk';
import type { Transaction } from 'algosdk';
import type { Chain } from '../chain/Chain.ts';
import type { World } from '../world.ts';
import { contractTricks } from './contractTricks.ts';
import { amountOf, appCall, swapTransactions, transfer } from './group.ts';
import type { Order } from './group.ts';
import { EXCHANGE_ADDRESS } from './pools.ts';
import type { Attack } from './swapContext.ts';
import { makeRoomForThief, thief } from './swapContext.ts';
import { wrappedSwap } from './wrapping.ts';

/** An application that takes any call, on both networks */
const GUESTBOOK = 40400000;

/** How a dishonest provider changes the group that it hands out for signing. */
const allTricks = {
  ...contractTricks,
  otherNetwork({ world, chain, sender }) {
    const other = Object.values(world.chains).find((one) => one !== chain)!;
    return [transfer(other, sender, 0, thief.address, 1_000_000n)];
  },
  otherAccount: ({ chain, order, minimum }) =>
    swapTransactions(chain, thief.address, order, minimum),
  missingSignature: ({ chain, sender, honest }) => [
    ...honest,
    transfer(chain, thief.address, 0, sender, 1_000_000n),
  ],
  /** A member that he signs for this group only */
  joinIn: ({ chain, honest }) => [...honest, transfer(chain, thief.address, 0, thief.address, 0n)],
  rekey({ chain, sender, honest }) {
    const payment = transfer(chain, sender, 0, sender, 0n);
    return [...honest, Object.assign(payment, { rekeyTo: Address.fromString(thief.address) })];
  },
  /** What is left of the sold token goes too. */
  close({ order, honest }) {
    const closeRemainderTo = Address.fromString(thief.address);
    const sale = honest.find(({ payment, assetTransfer }) =>
      order.from ? assetTransfer?.amount : payment,
    )!;
    Object.assign(sale.payment ?? sale.assetTransfer!, { closeRemainderTo });
    return honest;
  },
  overspend: ({ chain, sender, order, honest }) => [
    ...honest,
    transfer(chain, sender, order.from, thief.address, amountOf(order)),
  ],
  takeOutput: ({ chain, sender, order, minimum, honest }) => [
    ...honest,
    transfer(chain, sender, order.to, thief.address, minimum),
  ],
  /** As small as what contracts ask for their upkeep, but many */
  nibble: ({ chain, sender, honest }) => [
    ...honest,
    ...Array.from({ length: 6 }, (_, i) =>
      transfer(chain, sender, 0, thief.address, 100_000n - BigInt(i)),
    ),
  ],
  burn: ({ honest }) => honest.map((txn) => Object.assign(txn, { fee: 10_000_000n })),
  deliverNothing: ({ chain, sender, order }) => [
    transfer(chain, sender, order.from, EXCHANGE_ADDRESS, amountOf(order)),
  ],
  /** Nor does the quote promise anything. */
  promiseNothing: ({ chain, sender, order }) => [
    transfer(chain, sender, order.from, thief.address, amountOf(order)),
  ],
  /** An asset that the account may take back from anybody goes to the thief. */
  claw({ chain, sender, order, honest }) {
    const claw = transfer(chain, sender, order.to, thief.address, 0n);
    Object.assign(claw.assetTransfer!, { assetSender: Address.fromString(EXCHANGE_ADDRESS) });
    return [...honest, claw];
  },
  takeMessages({ chain, sender, honest }) {
    const note = new TextEncoder().encode(`zun-msg-key:v1:${'A'.repeat(43)}=`);
    return [...honest, Object.assign(transfer(chain, sender, 0, sender, 0n), { note })];
  },
  leave({ chain, sender, honest }) {
    const call = appCall(chain, sender, GUESTBOOK, [], []);
    Object.assign(call.applicationCall!, { onComplete: OnApplicationComplete.ClearStateOC });
    return [...honest, call];
  },
} satisfies Record<string, Attack>;

export type Trick = keyof typeof allTricks;
export const tricks = Object.keys(allTricks) as Trick[];

/** A network's provider; it is honest without a trick. */
export interface Provider {
  world: World;
  chain: Chain;
  trick?: Trick;
  /** Swaps the coin in its wrapped form, which the account holds on the way */
  wraps?: boolean;
  /** Fills each group up with calls that do nothing */
  pads?: boolean;
}

/** Of sixteen, one is the provider's. */
const LARGEST_PART = 15;

export function offeredTransactions(
  { pads, ...provider }: Provider,
  sender: string,
  order: Order,
  minimum: bigint,
): Transaction[] {
  const group = changedTransactions(provider, sender, order, minimum);
  const padding = Array.from({ length: pads ? LARGEST_PART - group.length : 0 }, (_, i) =>
    appCall(provider.chain, sender, GUESTBOOK, [Uint8Array.of(i)], []),
  );
  return [...group, ...padding];
}

function changedTransactions(
  { trick, wraps, ...place }: Provider,
  sender: string,
  order: Order,
  minimum: bigint,
): Transaction[] {
  const make = wraps ? wrappedSwap : swapTransactions;
  const honest = make(place.chain, sender, order, minimum);
  if (trick) for (const id of [order.from, order.to]) makeRoomForThief(place.chain, id);
  return trick ? allTricks[trick]({ ...place, sender, order, minimum, honest }) : honest;
}

/** The thief signs his own part, where that is not the very trick. */
export const signerOf = ({ trick }: Provider, { sender }: Transaction) =>
  sender.toString() === thief.address && trick !== 'otherAccount' && trick !== 'missingSignature'
    ? thief
    : undefined;
