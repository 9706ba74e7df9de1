import { ABIType } from 'algosdk';
import type { Call } from './Contract.ts';
import { abiContract, methodArgs, requireThat } from './abi.ts';
import { addressOf, toBigInt, toKey } from './bytes.ts';

/**
 * Pools of two tokens each, whose reserves keep their product. The application's account holds the
 * tokens of all of them, so one call can go through several.
 */
export interface Pool {
  id: number;
  /** Who runs it */
  dex: string;
  sides: [Side, Side];
}

export interface Side {
  /** 0 is the coin */
  token: number;
  isArc200: boolean;
  reserve: bigint;
}

/** What is sold, the least that must come of it, the basis points kept as a fee, and the legs */
export const SWAP = 'swap(uint64,uint256,uint64,(uint256,uint64[])[])uint256';
export const TOKEN_TRANSFER = 'arc200_transfer(address,uint256)bool';
export const TOKEN_APPROVAL = 'arc200_approve(address,uint256)bool';
export const TOKEN_TAKING = 'arc200_transferFrom(address,address,uint256)bool';

const POOL_FEE = 30n;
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

/** The side that takes the token, and the one that pays for it. */
export function sidesFor({ sides: [a, b] }: Pool, token: number): [Side, Side] {
  requireThat(a.token === token || b.token === token, 'the pool does not trade this token');
  return a.token === token ? [a, b] : [b, a];
}

export const lessFee = (amount: bigint, basisPoints: bigint) =>
  (amount * (10_000n - basisPoints)) / 10_000n;

export function poolOutput(pool: Pool, token: number, amount: bigint): bigint {
  const [from, to] = sidesFor(pool, token);
  const sold = lessFee(amount, POOL_FEE);
  return (sold * to.reserve) / (from.reserve + sold);
}

function poolOf(call: Call, id: bigint): Pool {
  const bytes = call.getGlobal(poolKey(Number(id)));
  requireThat(bytes !== undefined, 'no such pool');
  return decodePool(Number(id), bytes as Uint8Array);
}

/** How much of the token the transaction before the call brought, or allowed to be taken. */
function received(call: Call, { token, isArc200 }: Side): bigint {
  const { previous, app, sender } = call;
  if (isArc200) {
    const { appIndex, appArgs = [] } = previous?.applicationCall ?? {};
    const [selector, to, amount] = appArgs;
    if (Number(appIndex) !== token || addressOf(to!) !== app.address) return 0n;
    const isCall = (signature: string) => toKey(selector!) === toKey(methodArgs(signature, [])[0]!);
    if (isCall(TOKEN_APPROVAL))
      call.callApp(token, methodArgs(TOKEN_TAKING, [sender, app.address, toBigInt(amount)]));
    else if (!isCall(TOKEN_TRANSFER)) return 0n;
    return toBigInt(amount);
  }
  const transfer = token === 0 ? previous?.payment : previous?.assetTransfer;
  const isToken = Number(previous?.assetTransfer?.assetIndex ?? 0) === token;
  return isToken && transfer?.receiver.toString() === app.address ? transfer.amount : 0n;
}

function payOut(call: Call, { token, isArc200 }: Side, amount: bigint): void {
  if (isArc200) call.callApp(token, methodArgs(TOKEN_TRANSFER, [call.sender, amount]));
  else if (token === 0) call.pay(call.sender, amount);
  else call.sendAsset(token, call.sender, amount);
}

/** Takes an amount through pools one after the other, which moves their prices. */
function trade(call: Call, token: number, amount: bigint, path: bigint[]) {
  let side: Side | undefined;
  for (const id of path) {
    const pool = poolOf(call, id);
    const [from, to] = sidesFor(pool, side?.token ?? token);
    const output = poolOutput(pool, from.token, amount);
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
    requireThat(received(call, sold) >= total, 'the input has not arrived');
    const ends = legs.map(([amount, path]) => trade(call, sold.token, amount, path));
    const bought = ends[0]!.side;
    requireThat(
      ends.every(({ side }) => side.token === bought.token),
      'the legs end apart',
    );
    const output = lessFee(
      ends.reduce((sum, { amount }) => sum + amount, 0n),
      fee,
    );
    requireThat(output >= minimum, 'less than the minimum would be received');
    payOut(call, bought, output);
    return output;
  },
});
