import type { Call } from './Contract.ts';
import { abiContract, requireThat } from './abi.ts';
import { balanceBox, tokenMethods } from './arc200.ts';
import { toBigInt, uint256 } from './bytes.ts';

/**
 * The network's coin as an ARC-200 token. It is made when coins are paid in and burned when they are taken
 * out, and the standard asks for no event of either.
 */
export const DEPOSIT = 'deposit(uint256)void';
export const WITHDRAW = 'withdraw(address,uint256)void';

function change(call: Call, amount: bigint): void {
  const balance = toBigInt(call.getBox(balanceBox(call.sender))) + amount;
  requireThat(balance >= 0n, 'insufficient balance');
  call.setBox(balanceBox(call.sender), uint256(balance));
  const supply = toBigInt(call.getGlobal('totalSupply') as Uint8Array);
  call.setGlobal('totalSupply', uint256(supply + amount));
}

export const wrappedCoin = abiContract({
  ...tokenMethods,
  [DEPOSIT]: (call, amount: bigint) => {
    const { receiver, amount: paid } = call.previous?.payment ?? {};
    requireThat(receiver?.toString() === call.app.address && paid === amount, 'not paid for');
    change(call, amount);
  },
  [WITHDRAW]: (call, to: string, amount: bigint) => {
    change(call, -amount);
    call.pay(to, amount);
  },
});
