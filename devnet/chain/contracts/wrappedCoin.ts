import type { Call } from './Contract.ts';
import { abiContract, assert } from './abi.ts';
import { balanceBox, tokenMethods } from './arc200.ts';
import { toBigInt, uint256 } from './bytes.ts';

/**
 * The network's coin as an ARC-200 token, which is minted for deposited coins and burned when they are withdrawn. The
 * standard requires no events for that.
 */
export const DEPOSIT = 'deposit(uint256)void';
export const WITHDRAW = 'withdraw(address,uint256)void';

function change(call: Call, amount: bigint): void {
  const balance = toBigInt(call.getBox(balanceBox(call.sender))) + amount;
  assert(balance >= 0n, 'insufficient balance');
  call.setBox(balanceBox(call.sender), uint256(balance));
  const supply = toBigInt(call.getGlobal('totalSupply') as Uint8Array);
  call.setGlobal('totalSupply', uint256(supply + amount));
}

export const wrappedCoin = abiContract({
  ...tokenMethods,
  [DEPOSIT]: (call, amount: bigint) => {
    const { receiver, amount: paid } = call.previous?.payment ?? {};
    assert(receiver?.toString() === call.app.address && paid === amount, 'not paid for');
    change(call, amount);
  },
  [WITHDRAW]: (call, to: string, amount: bigint) => {
    change(call, -amount);
    call.pay(to, amount);
  },
});
