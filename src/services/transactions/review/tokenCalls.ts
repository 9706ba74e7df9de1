import { ABIMethod, type ABIType, OnApplicationComplete, type Transaction } from 'algosdk';

import type { Nft, TokenAmount } from './types';

/** What a call does with tokens or NFTs that a contract keeps. */
export type TokenCall =
  | { does: 'transfer'; what: TokenAmount | Nft; to: string; owner?: string }
  /** An amount of 0 takes back what was allowed before, as does `endsAllowance`. */
  | { does: 'allow'; what: TokenAmount | Nft; to: string; endsAllowance?: boolean }
  /** Something that can't be read, though the method can. */
  | { does: 'hide' };

type Read = (contractId: number, ...args: never[]) => TokenCall;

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
  'arc72_approve(address,uint256)void': (contractId, to: string, tokenId: bigint) => ({
    does: 'allow',
    what: { contractId, tokenId },
    to,
  }),
  'arc72_setApprovalForAll(address,bool)void': (contractId, to: string, isAllowed: boolean) => ({
    does: 'allow',
    what: { contractId },
    to,
    endsAllowance: !isAllowed,
  }),
} satisfies Record<string, Read>).map(([signature, read]) => ({
  method: ABIMethod.fromSignature(signature),
  read: read as Read,
}));

/**
 * Nothing for any other call. A contract may accept a call that is written unusually, with more arguments or shorter
 * ones: what it does with the tokens must not hide behind that.
 */
export function readTokenCall(
  contractId: number,
  [selector, ...args]: readonly Uint8Array[],
): TokenCall | undefined {
  const known = methods.find(({ method }) => isEqual(method.getSelector(), selector));
  if (!known) return undefined;
  try {
    const values = known.method.args.map(({ type }, i) => (type as ABIType).decode(args[i]!));
    return known.read(contractId, ...(values as never[]));
  } catch {
    return { does: 'hide' };
  }
}

/** When an account leaves an application at once, the program that moves tokens does not run. */
export function tokenCallIn({ applicationCall: call }: Transaction): TokenCall | undefined {
  if (!call || call.onComplete === OnApplicationComplete.ClearStateOC) return undefined;
  return readTokenCall(Number(call.appIndex), call.appArgs);
}

const isEqual = (a: Uint8Array, b?: Uint8Array) =>
  a.length === b?.length && a.every((byte, i) => byte === b[i]);
