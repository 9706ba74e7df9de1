import { getApplicationAddress } from 'algosdk';
import type { Transaction } from 'algosdk';
import { mintCoins } from '../actions.ts';
import type { Chain } from '../chain/Chain.ts';
import { methodArgs } from '../chain/contracts/abi.ts';
import { allowanceBox, balanceBox } from '../chain/contracts/arc200.ts';
import { fromKey } from '../chain/contracts/bytes.ts';
import { TOKEN_APPROVAL } from '../chain/contracts/exchange.ts';
import { DEPOSIT, WITHDRAW } from '../chain/contracts/wrappedCoin.ts';
import { createToken } from '../contractActions.ts';
import {
  amountOf,
  appCall,
  BALANCE_BOX,
  optInTransactions,
  swapTransactions,
  transfer,
} from './group.ts';
import type { Order } from './group.ts';
import { createPool, EXCHANGE_ADDRESS } from './pools.ts';

/** The coin as an ARC-200 token. It is created when it is first needed. */
export const WRAPPED_COIN = 40500001;
const address = getApplicationAddress(WRAPPED_COIN).toString();
const COIN = 1_000_000n;

export function openWrappedPool(chain: Chain, other: number): void {
  if (chain.ledger.apps.has(WRAPPED_COIN)) return;
  const { coin } = chain.network;
  const token = { name: `Wrapped ${coin}`, symbol: `w${coin}`, decimals: 6 };
  createToken(chain, { id: WRAPPED_COIN, contract: 'wrappedCoin', ...token });
  mintCoins(chain, address, 1_000_000n * COIN);
  createPool(chain, 'wharf', [
    [WRAPPED_COIN, 1_000_000n * COIN],
    [other, 4_200n * COIN],
  ]);
}

const balance = (holder: string) => ({ appIndex: WRAPPED_COIN, name: fromKey(balanceBox(holder)) });

export const unwrap = (chain: Chain, sender: string, receiver: string, amount: bigint) => {
  const call = appCall(chain, sender, WRAPPED_COIN, methodArgs(WITHDRAW, [receiver, amount]), [
    balance(sender),
  ]);
  call.fee = 2000n;
  return call;
};

export function wrap(chain: Chain, sender: string, amount: bigint): Transaction[] {
  const args = methodArgs(DEPOSIT, [amount]);
  return [
    transfer(chain, sender, 0, address, amount),
    appCall(chain, sender, WRAPPED_COIN, args, [balance(sender)]),
  ];
}

export const wrapOrUnwrap = (chain: Chain, sender: string, from: number, amount: bigint) =>
  from === 0
    ? [...optInTransactions(chain, sender, WRAPPED_COIN), ...wrap(chain, sender, amount)]
    : [unwrap(chain, sender, sender, amount)];

/** Swaps the wrapped coin, and wraps the input or unwraps the output in the same group. */
export function wrappedSwap(
  chain: Chain,
  sender: string,
  order: Order,
  minimum: bigint,
): Transaction[] {
  const room = optInTransactions(chain, sender, WRAPPED_COIN);
  const swap = swapTransactions(chain, sender, order, minimum);
  if (order.to === WRAPPED_COIN) return [...swap, unwrap(chain, sender, sender, minimum)];
  const amount = amountOf(order);
  const places = [
    { appIndex: WRAPPED_COIN, name: fromKey(allowanceBox(sender, EXCHANGE_ADDRESS)) },
    balance(EXCHANGE_ADDRESS),
  ];
  const approval = methodArgs(TOKEN_APPROVAL, [EXCHANGE_ADDRESS, amount]);
  return [
    ...room,
    ...wrap(chain, sender, amount),
    transfer(chain, sender, 0, address, BALANCE_BOX + 1n), // for the allowance's box
    ...swap.slice(0, -2),
    appCall(chain, sender, WRAPPED_COIN, approval, places),
    ...swap.slice(-1),
  ];
}
