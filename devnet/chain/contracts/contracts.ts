import { arc200 } from './arc200.ts';
import { arc72 } from './arc72.ts';
import { buggyToken } from './buggyToken.ts';
import type { Contract } from './Contract.ts';
import { exchange } from './exchange.ts';
import { guestbook } from './guestbook.ts';
import { scam } from './scam.ts';
import { wrappedCoin } from './wrappedCoin.ts';

/** All contracts by name. Applications refer to their contract by this name. */
export const contracts: Record<string, Contract> = {
  arc200,
  arc72,
  buggyToken,
  exchange,
  guestbook,
  scam,
  wrappedCoin,
};
