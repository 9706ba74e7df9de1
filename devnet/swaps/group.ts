import { getApplicationAddress, OnApplicationComplete, TransactionType } from 'algosdk';
import type { BoxReference, Transaction } from 'algosdk';
import { randomUUID } from 'node:crypto';
import { noteBytes, transaction } from '../actions.ts';
import type { Chain } from '../chain/Chain.ts';
import { methodArgs } from '../chain/contracts/abi.ts';
import { balanceBox } from '../chain/contracts/arc200.ts';
import { fromKey } from '../chain/contracts/bytes.ts';
import { SWAP, TOKEN_TRANSFER } from '../chain/contracts/exchange.ts';
import { otherApps } from '../contractActions.ts';
import { token, tokenBalance } from '../tokens.ts';
import { EXCHANGE, EXCHANGE_ADDRESS } from './pools.ts';
import type { Route } from './routing.ts';

export const BALANCE_BOX = 28_500n;

/** A quoted swap, as JSON. */
export interface Order {
  from: number;
  to: number;
  /** For each leg the amount and the ids of its pools */
  legs: [string, number[]][];
  output: string;
  feeBps: number;
}

export const orderOf = ({ legs }: Route, output: bigint, feeBps = 0): Order => ({
  from: legs[0]![0]!.from,
  to: legs[0]!.at(-1)!.to,
  legs: legs.map((leg) => [String(leg[0]!.input), leg.map(({ pool }) => pool.id)]),
  output: String(output),
  feeBps,
});

export const amountOf = ({ legs }: Order) => legs.reduce((sum, [part]) => sum + BigInt(part), 0n);

/** `slippage` is a fraction. */
export const minimumOf = ({ output }: Order, slippage: number): bigint =>
  (BigInt(output) * BigInt(Math.round((1 - slippage) * 1e8))) / 100_000_000n;

/** The account's transactions of a swap, without a group id: the opt-in if needed, the input, and the call. */
export function swapTransactions(chain: Chain, sender: string, order: Order, minimum: bigint) {
  const { from, to, feeBps } = order;
  const legs = order.legs.map(([amount, path]) => [BigInt(amount), path]);
  const args = methodArgs(SWAP, [from, minimum, feeBps, legs]);
  const boxes = token(chain, to) ? balanceBoxes(to, sender, EXCHANGE_ADDRESS) : [];
  const assets = to && !token(chain, to) ? [to] : [];
  const swap = appCall(chain, sender, EXCHANGE, args, boxes, assets);
  swap.fee = 2000n; // for the payout too
  return [
    ...optInTransactions(chain, sender, to),
    transfer(chain, sender, from, EXCHANGE_ADDRESS, amountOf(order)),
    swap,
  ];
}

export function optInTransactions(chain: Chain, sender: string, id: number): Transaction[] {
  if (token(chain, id)) {
    if (tokenBalance(chain, id, sender) !== undefined) return [];
    return [transfer(chain, sender, 0, getApplicationAddress(id).toString(), BALANCE_BOX)];
  }
  const isHeld = id === 0 || chain.ledger.holdings.of(sender).has(id);
  return isHeld ? [] : [transfer(chain, sender, id, sender, 0n)];
}

export function transfer(
  chain: Chain,
  sender: string,
  id: number,
  receiver: string,
  amount: bigint,
) {
  if (token(chain, id)) {
    const args = methodArgs(TOKEN_TRANSFER, [receiver, amount]);
    return appCall(chain, sender, id, args, balanceBoxes(id, sender, receiver));
  }
  return id === 0
    ? transaction(chain, { type: TransactionType.pay, sender, paymentParams: { receiver, amount } })
    : transaction(chain, {
        type: TransactionType.axfer,
        sender,
        assetTransferParams: { assetIndex: id, receiver, amount },
      });
}

const balanceBoxes = (appIndex: number, ...holders: string[]): BoxReference[] =>
  holders.map((holder) => ({ appIndex, name: fromKey(balanceBox(holder)) }));

export const appCall = (
  chain: Chain,
  sender: string,
  appIndex: number,
  appArgs: Uint8Array[],
  boxes: BoxReference[],
  foreignAssets: number[] = [],
) =>
  transaction(chain, {
    type: TransactionType.appl,
    sender,
    // The note makes two equal swaps in the same round different transactions
    note: appIndex === EXCHANGE ? noteBytes(`Swap ${randomUUID().slice(0, 8)}`) : undefined,
    appCallParams: {
      appIndex,
      onComplete: OnApplicationComplete.NoOpOC,
      appArgs,
      boxes,
      foreignAssets,
      foreignApps: otherApps(appIndex, boxes),
    },
  });
