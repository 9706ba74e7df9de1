/*
 * Swaps tokens through pools whose records lie in the application's global state. The deposit is
 * not part of the call: the transaction right before it in the group must have sent or approved
 * the tokens, which `received` checks. Each leg then runs through its pools in `trade`, and the
 * summed output, less the fee, goes to the caller in an inner transaction.
 */
import { ABIType } from 'algosdk';
import type { Call } from './Contract.ts';
import { abiContract, methodArgs, assert } from './abi.ts';
import { addressOf, toBigInt, toKey } from './bytes.ts';

/**
 * A constant-product pool of two tokens. The application's account holds the tokens of all pools, so that one call can
 * swap through several of them.
 */
export interface Pool {
  /**
   * Not part of the encoded record. It is known from the state key, and `decodePool` puts it back.
   */
  id: number;
  /** The name of the exchange */
  dex: string;
  sides: [Side, Side];
}

export interface Side {
  /** 0 is the coin */
  token: number;
  /**
   * Tells how to read `token`: as an application id if true, otherwise as an asset id, or 0 for
   * the coin.
   */
  isArc200: boolean;
  /**
   * The pool's own share in base units. The account's balance can't replace it, because several
   * pools may hold the same token there.
   */
  reserve: bigint;
}

/** The sold token, the minimum output, the fee in basis points, and the legs */
export const SWAP = 'swap(uint64,uint256,uint64,(uint256,uint64[])[])uint256';
export const TOKEN_TRANSFER = 'arc200_transfer(address,uint256)bool';
export const TOKEN_APPROVAL = 'arc200_approve(address,uint256)bool';
export const TOKEN_TRANSFER_FROM = 'arc200_transferFrom(address,address,uint256)bool';

const POOL_FEE = 30n;
/**
 * The order of the fields must match both `encodePool` and `decodePool`, and changing it makes
 * stored pools unreadable.
 */
const record = ABIType.from('(string,(uint64,bool,uint256)[2])');

export const poolKey = (id: number) => `pool ${id}`;

export const encodePool = ({ dex, sides }: Pool): Uint8Array =>
  record.encode([dex, sides.map(({ token, isArc200, reserve }) => [token, isArc200, reserve])]);

export function decodePool(id: number, bytes: Uint8Array): Pool {
  const [dex, sides] = record.decode(new Uint8Array(bytes)) as [
    string,
    [bigint, boolean, bigint][],
  ];
  const read = sides.map(([token, isArc200, reserve]) => ({
    token: Number(token),
    isArc200,
    reserve,
  }));
  return { id, dex, sides: read as Pool['sides'] };
}

/** Returns the side of the sold token first. */
export function sidesFor({ sides: [a, b] }: Pool, token: number): [Side, Side] {
  assert(a.token === token || b.token === token, 'the pool does not trade this token');
  return a.token === token ? [a, b] : [b, a];
}

/**
 * Multiplies before dividing to keep precision, and rounds the rest down: 999 at 30 basis points
 * gives 996.
 */
export const subtractFee = (amount: bigint, basisPoints: bigint) =>
  (amount * (10_000n - basisPoints)) / 10_000n;

/**
 * Keeps the product of the reserves from falling. With reserves of 1,000,000 and 2,000,000,
 * selling 10,000 leaves 9,970 after the fee, and 9,970 * 2,000,000 / 1,009,970 gives 19,743,
 * rounded down.
 */
export function poolOutput(pool: Pool, token: number, amount: bigint): bigint {
  const [from, to] = sidesFor(pool, token);
  const sold = subtractFee(amount, POOL_FEE);
  return (sold * to.reserve) / (from.reserve + sold);
}

function poolOf(call: Call, id: bigint): Pool {
  const bytes = call.getGlobal(poolKey(Number(id)));
  assert(bytes !== undefined, 'no such pool');
  return decodePool(Number(id), bytes as Uint8Array);
}

/** The amount that the previous transaction in the group sent to the application or approved for it. */
function received(call: Call, { token, isArc200 }: Side): bigint {
  const { previous, app, sender } = call;
  if (isArc200) {
    const { appIndex, appArgs = [] } = previous?.applicationCall ?? {};
    const [selector, to, amount] = appArgs;
    // Has to come before the arguments are used: without a previous application call the id
    // becomes NaN, which equals no token, so the missing `to` is never read.
    if (Number(appIndex) !== token || addressOf(to!) !== app.address) return 0n;
    const isCall = (signature: string) => toKey(selector!) === toKey(methodArgs(signature, [])[0]!);
    // An approval hasn't moved anything yet, so the tokens are fetched here. `received` therefore
    // has a side effect and must run just once per swap.
    if (isCall(TOKEN_APPROVAL))
      call.callApp(token, methodArgs(TOKEN_TRANSFER_FROM, [sender, app.address, toBigInt(amount)]));
    else if (!isCall(TOKEN_TRANSFER)) return 0n;
    return toBigInt(amount);
  }
  const transfer = token === 0 ? previous?.payment : previous?.assetTransfer;
  const isToken = Number(previous?.assetTransfer?.assetIndex ?? 0) === token;
  return isToken && transfer?.receiver.toString() === app.address ? transfer.amount : 0n;
}

function sendOutput(call: Call, { token, isArc200 }: Side, amount: bigint): void {
  if (isArc200) call.callApp(token, methodArgs(TOKEN_TRANSFER, [call.sender, amount]));
  else if (token === 0) call.pay(call.sender, amount);
  else call.sendAsset(token, call.sender, amount);
}

/** Swaps the amount through the pools one after another, and updates their reserves. */
function trade(call: Call, token: number, amount: bigint, path: bigint[]) {
  let side: Side | undefined;
  for (const id of path) {
    const pool = poolOf(call, id);
    const [from, to] = sidesFor(pool, side?.token ?? token);
    const output = poolOutput(pool, from.token, amount);
    // The reserve grows by the whole amount, so the pool keeps its fee. `from` and `to` are the
    // objects inside `pool.sides`, which is how `encodePool` sees the new reserves.
    from.reserve += amount;
    to.reserve -= output;
    call.setGlobal(poolKey(pool.id), encodePool(pool));
    [side, amount] = [to, output];
  }
  return { side: side!, amount };
}

export const exchange = abiContract({
  [SWAP]: (call, token: bigint, minimum: bigint, fee: bigint, legs: [bigint, bigint[]][]) => {
    const [sold] = sidesFor(poolOf(call, legs[0]![1][0]!), Number(token));
    const total = legs.reduce((sum, [amount]) => sum + amount, 0n);
    assert(received(call, sold) >= total, 'the input has not arrived');
    // The legs run in order and each hop stores its pool, so a leg that uses a pool again gets the
    // price that the earlier one left behind.
    const results = legs.map(([amount, path]) => trade(call, sold.token, amount, path));
    const bought = results[0]!.side;
    assert(
      results.every(({ side }) => side.token === bought.token),
      'the legs end apart',
    );
    // The pools have already given up the full output, so this fee stays in the application's
    // account outside of any reserve. The minimum is compared with what is left after it.
    const output = subtractFee(
      results.reduce((sum, { amount }) => sum + amount, 0n),
      fee,
    );
    assert(output >= minimum, 'less than the minimum would be received');
    sendOutput(call, bought, output);
    return output;
  },
});
