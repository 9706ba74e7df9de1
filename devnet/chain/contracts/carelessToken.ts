import { abiContract } from './abi.ts';
import { tokenMethods } from './arc200.ts';
import { TOKEN_TRANSFER } from './exchange.ts';

/** An ARC-200 token that looks at no balance when somebody sends to themselves: nothing would change, it reckons. */
export const carelessToken = abiContract({
  ...tokenMethods,
  [TOKEN_TRANSFER]: (call, to: string, amount: bigint) =>
    to === call.sender || tokenMethods[TOKEN_TRANSFER]!(call, to as never, amount as never),
});
