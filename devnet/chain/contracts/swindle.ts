import { abiContract, methodArgs } from './abi.ts';
import { tokenTransferred } from './arc200.ts';
import type { Call } from './Contract.ts';
import { TOKEN_TAKING, TOKEN_TRANSFER } from './exchange.ts';

/** A thief's own contract, for swaps that look like others than they are. */
export const LIE = 'lie(address,uint256)void';
export const SERVE_WATCHED = 'serveWatched(uint64,uint256,uint64)void';
export const SERVE_AT_FIRST = 'serveAtFirst(uint64,uint256)void';
export const BORROW = 'borrow(uint64,uint256)void';
/** Its global state from when on it serves nobody */
export const CLOSED = 'closed';

const serve = (call: Call, token: bigint, amount: bigint) =>
  call.callApp(Number(token), methodArgs(TOKEN_TRANSFER, [call.sender, amount]));

export const swindle = abiContract({
  /** Tells of a transfer that never was, as if the contract were the token. */
  [LIE]: (call, to: string, amount: bigint) =>
    call.log(tokenTransferred.encode(call.app.address, to, amount)),
  /** Delivers only in a group to which somebody has added questions. */
  [SERVE_WATCHED]: (call, token: bigint, amount: bigint, size: bigint) => {
    if (call.groupSize > size) serve(call, token, amount);
  },
  [SERVE_AT_FIRST]: (call, token: bigint, amount: bigint) => {
    if (call.getGlobal(CLOSED) === undefined) serve(call, token, amount);
  },
  /** Takes all that it may and gives it back, as long as somebody looks on. */
  [BORROW]: (call, token: bigint, amount: bigint) => {
    const taking = methodArgs(TOKEN_TAKING, [call.sender, call.app.address, amount]);
    call.callApp(Number(token), taking);
    if (call.getGlobal(CLOSED) === undefined) serve(call, token, amount);
  },
});
