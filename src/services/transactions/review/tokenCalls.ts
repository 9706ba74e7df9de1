import {
  ABIMethod,
  type ABIType,
  ALGORAND_ZERO_ADDRESS_STRING,
  OnApplicationComplete,
  type Transaction,
} from 'algosdk';

import type { Nft, TokenAmount } from './types';

type KnownCall =
  /** `owner`: loses the tokens, if it isn't the sender. */
  | { does: 'transfer'; what: TokenAmount | Nft; to: string; owner?: string }
  /** `endsAllowance`: an earlier allowance is withdrawn. */
  | { does: 'allow'; what: TokenAmount | Nft; to: string; endsAllowance?: boolean };

/** What a call does with ARC-200 tokens or ARC-72 NFTs. */
export type TokenCall =
  /** `argumentCount`: so many arguments, with the method's selector, are interpreted. The contract may get more. */
  | (KnownCall & { argumentCount: number })
  /** The method is known, but its arguments can't be decoded. */
  | { does: 'unreadable' };

type Interpret = (contractId: number, ...args: never[]) => KnownCall;

const tokens = (id: number, amount: bigint): TokenAmount => ({
  amount,
  token: { kind: 'arc200', id },
});

const methods = Object.entries({
  'arc200_transfer(address,uint256)bool': (id, to: string, amount: bigint) => ({
    does: 'transfer',
    what: tokens(id, amount),
    to,
  }),
  'arc200_transferFrom(address,address,uint256)bool': (
    id,
    owner: string,
    to: string,
    amount: bigint,
  ) => ({ does: 'transfer', what: tokens(id, amount), to, owner }),
  'arc200_approve(address,uint256)bool': (id, to: string, amount: bigint) => ({
    does: 'allow',
    what: tokens(id, amount),
    to,
    endsAllowance: amount === 0n,
  }),
  'arc72_transferFrom(address,address,uint256)void': (
    contractId,
    owner: string,
    to: string,
    tokenId: bigint,
  ) => ({ does: 'transfer', what: { contractId, tokenId }, to, owner }),
  // An NFT has one approved account at a time: nobody or the owner replaces another one, such as a marketplace
  'arc72_approve(address,uint256)void': (contractId, to: string, tokenId: bigint) => ({
    does: 'allow',
    what: { contractId, tokenId },
    to,
    endsAllowance: to === ALGORAND_ZERO_ADDRESS_STRING,
  }),
  'arc72_setApprovalForAll(address,bool)void': (contractId, to: string, isAllowed: boolean) => ({
    does: 'allow',
    what: { contractId },
    to,
    endsAllowance: !isAllowed,
  }),
} satisfies Record<string, Interpret>).map(([signature, interpret]) => ({
  method: ABIMethod.fromSignature(signature),
  interpret: interpret as Interpret,
}));

/**
 * Undefined for any other call. A call that clears the account's state doesn't run the approval program, which
 * transfers the tokens. Contracts may also accept calls with additional or shorter arguments, so these are interpreted
 * too, or reported as unreadable.
 */
export function tokenCallOf({ sender, applicationCall }: Transaction): TokenCall | undefined {
  const { appIndex, onComplete, appArgs } = applicationCall ?? {};
  if (!appArgs?.length || onComplete === OnApplicationComplete.ClearStateOC) return undefined;
  const [selector, ...args] = appArgs;
  const known = methods.find(({ method }) => isEqual(method.getSelector(), selector!));
  if (!known) return undefined;
  try {
    const values = known.method.args.map(({ type }, i) => (type as ABIType).decode(args[i]!));
    const call = known.interpret(Number(appIndex), ...(values as never[]));
    const caller = sender.toString();
    if (call.does === 'transfer' && call.owner === caller) delete call.owner;
    if (call.does === 'allow') call.endsAllowance ||= isForNft(call.what) && call.to === caller;
    return { ...call, argumentCount: values.length + 1 };
  } catch {
    return { does: 'unreadable' };
  }
}

const isForNft = (what: TokenAmount | Nft) => 'tokenId' in what;

const isEqual = (a: Uint8Array, b: Uint8Array) =>
  a.length === b.length && a.every((byte, i) => byte === b[i]);
