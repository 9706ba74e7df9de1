/*
 * Implements a token whose balances and allowances are kept in boxes and whose total supply is in
 * the global state. The methods are listed by signature, and abiContract picks one by the selector
 * in a call's first argument. Changes to balances and allowances are also logged as events. A
 * failed assertion throws, which rolls back the whole call, so methods may write before their last
 * check.
 */
import { createHash } from 'node:crypto';
import type { Call } from './Contract.ts';
import { abiContract, contractEvent, assert } from './abi.ts';
import type { Methods } from './abi.ts';
import { addressKey, toBigInt, toKey, uint256 } from './bytes.ts';

/**
 * The box of a balance has 33 + 32 bytes. It raises the minimum balance of the application's account by 28,500 base
 * units, which the sender of the first transfer to a new holder must pay.
 */
export const balanceBox = (holder: string): string => `b${addressKey(holder)}`;
/**
 * Both addresses are hashed together, as 64 bytes and the prefix would exceed the 64 that a box
 * name can have. Their order matters: swapped, they give a different box.
 */
export const allowanceBox = (owner: string, spender: string): string =>
  `a${toKey(
    createHash('sha256')
      .update(addressKey(owner) + addressKey(spender), 'latin1')
      .digest(),
  )}`;

export const tokenTransferred = contractEvent('arc200_Transfer(address,address,uint256)');
export const tokenApproved = contractEvent('arc200_Approval(address,address,uint256)');

const MAX = 2n ** 256n - 1n;

/** The standard returns texts as byte[N]. */
const fixedLengthText = (call: Call, key: string, length: number): Uint8Array => {
  // Shorter texts are filled up with zero bytes and longer ones cut off: a symbol of 3 bytes gets
  // 5 zeros in a byte[8].
  const bytes = new Uint8Array(length);
  bytes.set((call.getGlobal(key) as Uint8Array).subarray(0, length));
  return bytes;
};

function move(call: Call, from: string, to: string, amount: bigint): true {
  const balance = toBigInt(call.getBox(balanceBox(from)));
  assert(balance >= amount, 'insufficient balance');
  call.setBox(balanceBox(from), uint256(balance - amount));
  // The receiver's box is read after the sender's was written, so a transfer to oneself leaves the
  // balance as it was.
  call.setBox(balanceBox(to), uint256(toBigInt(call.getBox(balanceBox(to))) + amount));
  call.log(tokenTransferred.encode(from, to, amount));
  return true;
}

/**
 * Sets the allowance instead of adding to it, so callers pass the new total.
 */
function allow(call: Call, owner: string, spender: string, amount: bigint): true {
  call.setBox(allowanceBox(owner, spender), uint256(amount));
  call.log(tokenApproved.encode(owner, spender, amount));
  return true;
}

export const tokenMethods: Methods = {
  'arc200_name()byte[32]': (call) => fixedLengthText(call, 'name', 32),
  'arc200_symbol()byte[8]': (call) => fixedLengthText(call, 'symbol', 8),
  'arc200_decimals()uint8': (call) => call.getGlobal('decimals') as bigint,
  'arc200_totalSupply()uint256': (call) => toBigInt(call.getGlobal('totalSupply') as Uint8Array),
  'arc200_balanceOf(address)uint256': (call, owner: string) =>
    toBigInt(call.getBox(balanceBox(owner))),
  'arc200_allowance(address,address)uint256': (call, owner: string, spender: string) =>
    toBigInt(call.getBox(allowanceBox(owner, spender))),
  'arc200_transfer(address,uint256)bool': (call, to: string, amount: bigint) =>
    move(call, call.sender, to, amount),
  'arc200_transferFrom(address,address,uint256)bool': (
    call,
    from: string,
    to: string,
    amount: bigint,
  ) => {
    // The caller is the spender here. With 10 approved, sending 4 leaves 6, and logs an approval
    // before the transfer.
    const allowed = toBigInt(call.getBox(allowanceBox(from, call.sender)));
    assert(allowed >= amount, 'insufficient approval');
    allow(call, from, call.sender, allowed - amount);
    return move(call, from, to, amount);
  },
  'arc200_approve(address,uint256)bool': (call, spender: string, amount: bigint) =>
    allow(call, call.sender, spender, amount),
  // Not part of the standard, but real contracts have such methods too
  'increaseAllowance(address,uint256)void': (call, spender: string, more: bigint) => {
    const allowed = toBigInt(call.getBox(allowanceBox(call.sender, spender)));
    allow(call, call.sender, spender, allowed + more);
  },
  'mint(address,uint256)void': (call, to: string, amount: bigint) => {
    assert(call.sender === call.app.creator, 'not the creator');
    const supply = toBigInt(call.getGlobal('totalSupply') as Uint8Array) + amount;
    // Limiting the supply also limits the new balance, as long as all balances add up to the
    // supply.
    assert(supply <= MAX, 'supply too large');
    call.setGlobal('totalSupply', uint256(supply));
    const balance = toBigInt(call.getBox(balanceBox(to)));
    call.setBox(balanceBox(to), uint256(balance + amount));
    // The application's address stands as the sender in the event, but no balance is reduced.
    call.log(tokenTransferred.encode(call.app.address, to, amount));
  },
};

/**
 * Has no fallback, so a call with an unknown selector fails.
 */
export const arc200 = abiContract(tokenMethods);
