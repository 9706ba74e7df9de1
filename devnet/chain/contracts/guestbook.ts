import { abiContract, assert } from './abi.ts';
import { addressKey } from './bytes.ts';
import type { Call } from './Contract.ts';

/**
 * A sample application. It counts its calls in global state (`visits`) and, for accounts that have opted in, in local
 * state. The text of each guest is stored in a box.
 */
export const guestBox = (guest: string): string => `g${addressKey(guest)}`;

function visit(call: Call): bigint {
  const visits = ((call.getGlobal('visits') as bigint | undefined) ?? 0n) + 1n;
  call.setGlobal('visits', visits);
  call.setGlobal('last', Buffer.from(call.sender.slice(0, 6)));
  const own = call.getLocal('visits') as bigint | undefined;
  if (call.hasOptedIn) call.setLocal('visits', (own ?? 0n) + 1n);
  return visits;
}

export const guestbook = abiContract(
  {
    'visit()uint64': visit,
    'sign(string)uint64': (call, text: string) => {
      call.setBox(guestBox(call.sender), Buffer.from(text));
      return visit(call);
    },
    'gift(uint64)void': (call, amount: bigint) => {
      assert(amount <= 100_000n, 'gifts are small');
      call.pay(call.sender, amount);
    },
  },
  visit,
);
