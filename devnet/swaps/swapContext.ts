import { getApplicationAddress } from 'algosdk';
import type { Transaction } from 'algosdk';
import { mintCoins, giveAsset } from '../actions.ts';
import type { Chain } from '../chain/Chain.ts';
import { person } from '../people.ts';
import type { World } from '../world.ts';
import { token } from '../tokens.ts';
import { BALANCE_BOX } from './group.ts';
import type { Order } from './group.ts';

export const thief = person('mallory');

/** He can receive whatever he takes. */
export function makeRoomForThief(chain: Chain, id: number): void {
  if (token(chain, id)) mintCoins(chain, getApplicationAddress(id).toString(), BALANCE_BOX);
  else if (id !== 0) giveAsset(chain, id, thief.address, 0n);
}

/** A swap as a dishonest provider sees it. */
export interface SwapContext {
  world: World;
  chain: Chain;
  sender: string;
  order: Order;
  minimum: bigint;
  /** The group that was asked for */
  honest: Transaction[];
}

/** How the group is changed that is handed out for signing */
export type Attack = (prey: SwapContext) => Transaction[];
