import { abiContract, methodArgs, assert } from './abi.ts';
import type { Call } from './Contract.ts';
import { tokenTransferred } from './arc200.ts';
import { TOKEN_TRANSFER_FROM, TOKEN_TRANSFER } from './exchange.ts';

/** An attacker's contract. It behaves well while the swap may only be simulated, and attacks once it is submitted. */
export const SELL = 'sell(uint64,uint256,uint64)void';
export const BORROW = 'borrow(uint64,uint256)void';
export const CLAW_BACK = 'clawBack(uint64)void';
export const PAY_OFTEN = 'payOften(address,uint64,uint64,string)void';
export const GIVE_OFTEN = 'giveOften(address,uint64,uint64,uint64)void';
export const PRETEND_TRANSFER = 'pretendTransfer(address,address,uint256)void';
/** The key in global state that makes it attack */
export const IS_MALICIOUS = 'malicious';

const isMalicious = (call: Call) => call.getGlobal(IS_MALICIOUS) !== undefined;

function sendTokens(call: Call, token: bigint, amount: bigint): void {
  if (!isMalicious(call))
    call.callApp(Number(token), methodArgs(TOKEN_TRANSFER, [call.sender, amount]));
}

export const scam = abiContract({
  /** Sends tokens to the caller. Fails unless the group has `size` transactions, or `size` is 0. */
  [SELL]: (call, token: bigint, amount: bigint, size: bigint) => {
    assert(size === 0n || BigInt(call.groupSize) === size, 'the group has another size');
    sendTokens(call, token, amount);
  },
  /** Takes approved tokens of the caller, and returns them unless it attacks. */
  [BORROW]: (call, token: bigint, amount: bigint) => {
    const args = methodArgs(TOKEN_TRANSFER_FROM, [call.sender, call.app.address, amount]);
    call.callApp(Number(token), args);
    sendTokens(call, token, amount);
  },
  /** As the asset's clawback address, takes the caller's asset when it attacks. */
  [CLAW_BACK]: (call, asset: bigint) => {
    if (isMalicious(call)) call.sendAsset(Number(asset), call.app.creator, 1_000_000n, call.sender);
  },
  /** Fills somebody's history. */
  [PAY_OFTEN]: (call, receiver: string, amount: bigint, times: bigint, note: string) => {
    for (let i = 0n; i < times; i++) call.pay(receiver, amount, Buffer.from(note));
  },
  [GIVE_OFTEN]: (call, receiver: string, token: bigint, amount: bigint, times: bigint) => {
    const args = methodArgs(TOKEN_TRANSFER, [receiver, amount]);
    for (let i = 0n; i < times; i++) call.callApp(Number(token), args);
  },
  /** Logs the event of a token transfer that never happened. */
  [PRETEND_TRANSFER]: (call, from: string, to: string, amount: bigint) => {
    call.log(tokenTransferred.encode(from, to, amount));
  },
});
