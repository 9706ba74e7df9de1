import { ABIMethod, type ABIType } from 'algosdk';

import type { Description, Risk, TokenAmount } from './types';

type Describe = (appId: number, ...args: never[]) => Description;

/** The calls that move tokens or NFTs, or let others move them. */
const tokenCalls: [signature: string, describe: Describe][] = [
  [
    'arc200_transfer(address,uint256)bool',
    (id, to: string, amount: bigint) => ({
      title: 'Token transfer',
      to,
      amount: tokens(id, amount),
    }),
  ],
  [
    'arc200_transferFrom(address,address,uint256)bool',
    (id, owner: string, to: string, amount: bigint) => ({
      title: 'Token transfer from another account',
      to,
      amount: tokens(id, amount),
      takenFrom: owner,
    }),
  ],
  [
    'arc200_approve(address,uint256)bool',
    (id, spender: string, amount: bigint) => ({
      title: amount === 0n ? 'Withdraw an allowance' : 'Token allowance',
      to: spender,
      risks: amount === 0n ? [] : [mayTake('Lets somebody take your tokens', spender, id, amount)],
    }),
  ],
  [
    'arc72_transferFrom(address,address,uint256)void',
    (_, owner: string, to: string, tokenId: bigint) => ({
      title: 'NFT transfer',
      to,
      takenFrom: owner,
      details: [{ label: 'NFT:', value: `Token #${tokenId}` }],
    }),
  ],
  [
    'arc72_approve(address,uint256)void',
    (_, spender: string, tokenId: bigint) => ({
      title: 'NFT allowance',
      to: spender,
      details: [{ label: 'NFT:', value: `Token #${tokenId}` }],
      risks: [mayTake('Lets somebody take your NFT', spender)],
    }),
  ],
  [
    'arc72_setApprovalForAll(address,bool)void',
    (_, operator: string, isAllowed: boolean) => ({
      title: isAllowed ? 'Allowance for all NFTs' : 'Withdraw an allowance',
      to: operator,
      risks: isAllowed ? [mayTake('Lets somebody take all your NFTs of this kind', operator)] : [],
    }),
  ],
];

const tokens = (id: number, amount: bigint): TokenAmount => ({
  amount,
  token: { kind: 'arc200', id },
});

const mayTake = (title: string, address: string, id = 0, amount?: bigint): Risk => ({
  title,
  explanation: 'At any time from now on, without asking you again, it can be taken by:',
  amount: amount === undefined ? undefined : tokens(id, amount),
  address,
});

/**
 * Nothing for any other call. A contract may accept a call that is written unusually, with more arguments or shorter
 * ones: what it does with the tokens must not hide behind that.
 */
export function readTokenCall(
  appId: number,
  [selector, ...args]: readonly Uint8Array[],
): Description | undefined {
  for (const [signature, describe] of tokenCalls) {
    const method = ABIMethod.fromSignature(signature);
    if (!isEqual(method.getSelector(), selector)) continue;
    try {
      const values = method.args.map(({ type }, i) => (type as ABIType).decode(args[i]!));
      return describe(appId, ...(values as never[]));
    } catch {
      return { title: 'Token call', risks: [unreadableCall] };
    }
  }
  return undefined;
}

const unreadableCall: Risk = {
  title: 'Hides what it does with your tokens',
  explanation: 'It may move them or let others take them, and is written so that nobody can tell.',
};

const isEqual = (a: Uint8Array, b?: Uint8Array) =>
  a.length === b?.length && a.every((byte, i) => byte === b[i]);
