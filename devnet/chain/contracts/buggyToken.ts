import { abiContract } from './abi.ts';
import { tokenMethods } from './arc200.ts';
import { TOKEN_TRANSFER } from './exchange.ts';

/** An ARC-200 token with a bug: it doesn't check the balance when somebody sends tokens to themselves. */
export const buggyToken = abiContract({
  ...tokenMethods,
  [TOKEN_TRANSFER]: (call, to: string, amount: bigint) =>
    to === call.sender || tokenMethods[TOKEN_TRANSFER]!(call, to as never, amount as never),
});
