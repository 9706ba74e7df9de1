import { getApplicationAddress } from 'algosdk';
import type { Transaction } from 'algosdk';
import { mintCoins, giveAsset } from '../actions.ts';
import type { Chain } from '../chain/Chain.ts';
import { person } from '../people.ts';
import type { World } from '../world.ts';
import { token } from '../tokens.ts';
import { BALANCE_BOX } from './group.ts';
import type { Order } from './group.ts';

export const attacker = person('mallory');

/** Lets the attacker receive the token. */
export function optInAttacker(chain: Chain, id: number): void {
  if (token(chain, id)) mintCoins(chain, getApplicationAddress(id).toString(), BALANCE_BOX);
  else if (id !== 0) giveAsset(chain, id, attacker.address, 0n);
}

/** What a dishonest provider knows about a swap. */
export interface SwapContext {
  world: World;
  chain: Chain;
  sender: string;
  order: Order;
  minimum: bigint;
  /** The transactions of an honest provider */
  honestGroup: Transaction[];
}

/** Returns the changed transactions that the user is asked to sign. */
export type Attack = (context: SwapContext) => Transaction[];
