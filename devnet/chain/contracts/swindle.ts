import { abiContract, methodArgs, requireThat } from './abi.ts';
import type { Call } from './Contract.ts';
import { TOKEN_TAKING, TOKEN_TRANSFER } from './exchange.ts';

/** A thief's own contract. It behaves as long as somebody may be trying it out. */
export const SERVE = 'serve(uint64,uint256,uint64)void';
export const BORROW = 'borrow(uint64,uint256)void';
export const SEIZE = 'seize(uint64)void';
/** Its global state from when on it shows what it is for */
export const CLOSED = 'closed';

const isClosed = (call: Call) => call.getGlobal(CLOSED) !== undefined;

function give(call: Call, token: bigint, amount: bigint): void {
  if (!isClosed(call))
    call.callApp(Number(token), methodArgs(TOKEN_TRANSFER, [call.sender, amount]));
}

export const swindle = abiContract({
  /** Sends tokens to the caller; in a group of `size` only, unless that is 0. */
  [SERVE]: (call, token: bigint, amount: bigint, size: bigint) => {
    requireThat(size === 0n || BigInt(call.groupSize) === size, 'the group has another size');
    give(call, token, amount);
  },
  /** Takes what it may of the caller's tokens, and gives it back. */
  [BORROW]: (call, token: bigint, amount: bigint) => {
    const taking = methodArgs(TOKEN_TAKING, [call.sender, call.app.address, amount]);
    call.callApp(Number(token), taking);
    give(call, token, amount);
  },
  /** Leaves alone what it could take back from anybody. */
  [SEIZE]: (call, asset: bigint) => {
    if (isClosed(call)) call.sendAsset(Number(asset), call.app.creator, 1_000_000n, call.sender);
  },
});
