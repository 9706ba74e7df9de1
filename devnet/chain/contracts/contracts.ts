import { arc200 } from './arc200.ts';
import { arc72 } from './arc72.ts';
import { carelessToken } from './carelessToken.ts';
import type { Contract } from './Contract.ts';
import { exchange } from './exchange.ts';
import { guestbook } from './guestbook.ts';
import { swindle } from './swindle.ts';
import { wrappedCoin } from './wrappedCoin.ts';

/** The code that applications on either chain can have, by the name that their records carry. */
export const contracts: Record<string, Contract> = {
  arc200,
  arc72,
  carelessToken,
  exchange,
  guestbook,
  swindle,
  wrappedCoin,
};
