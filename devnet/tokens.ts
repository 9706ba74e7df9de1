import type { Chain } from './chain/Chain.ts';
import type { App, ConfirmedTransaction, InnerTransaction } from './chain/types.ts';
import {
  allowanceBox,
  balanceBox,
  tokenApproved,
  tokenTransferred,
} from './chain/contracts/arc200.ts';
import { toBigInt } from './chain/contracts/bytes.ts';

export interface Token {
  contractId: number;
  name: string;
  symbol: string;
  decimals: number;
  totalSupply: bigint;
  creator: string;
}

export interface TokenTransfer {
  contractId: number;
  sender: string;
  receiver: string;
  amount: bigint;
  transaction: ConfirmedTransaction;
}

export interface Allowance {
  contractId: number;
  owner: string;
  spender: string;
  /** The remaining amount; 0 when it is used up or revoked */
  amount: bigint;
  /** The last transaction that changed it */
  transaction: ConfirmedTransaction;
}

const text = (value: unknown) => Buffer.from(value as Uint8Array).toString();

const isToken = (app: App) => ['arc200', 'wrappedCoin', 'buggyToken'].includes(app.contract);

export const tokens = (chain: Chain): Token[] =>
  chain.ledger.apps
    .values()
    .filter(isToken)
    .map((app) => token(chain, app.id)!);

export function token(chain: Chain, contractId: number): Token | undefined {
  const app = chain.ledger.apps.get(contractId);
  if (!app || !isToken(app)) return undefined;
  const globals = chain.ledger.globals.of(contractId);
  return {
    contractId,
    name: text(globals.get('name')),
    symbol: text(globals.get('symbol')),
    decimals: Number(globals.get('decimals')),
    totalSupply: toBigInt(globals.get('totalSupply') as Uint8Array),
    creator: app.creator,
  };
}

/** Undefined for an address that never held the token, 0 for one that no longer does */
export function tokenBalance(chain: Chain, contractId: number, holder: string): bigint | undefined {
  const box = chain.ledger.boxes.of(contractId).get(balanceBox(holder));
  return box && toBigInt(box);
}

export const tokenHoldings = (chain: Chain, holder: string): { token: Token; balance: bigint }[] =>
  tokens(chain).flatMap((token) => {
    const balance = tokenBalance(chain, token.contractId, holder);
    return balance === undefined ? [] : [{ token, balance }];
  });

/** Yields each log, including those of inner calls, with the id of the application that wrote it */
export function* logsOf({ txn, effects }: InnerTransaction): Generator<[number, Uint8Array]> {
  const appId = Number(txn.applicationCall?.appIndex ?? 0);
  for (const log of effects.logs) yield [appId, log];
  for (const inner of effects.inner) yield* logsOf(inner);
}

/** Newest first */
export function tokenTransfers(
  chain: Chain,
  { address, contractId }: { address?: string; contractId?: number },
): TokenTransfer[] {
  const transfers: TokenTransfer[] = [];
  for (const transaction of chain.history.logged)
    for (const [id, log] of logsOf(transaction)) {
      if (contractId !== undefined && id !== contractId) continue;
      const event = tokenTransferred.decode(log) as [string, string, bigint] | undefined;
      if (!event) continue;
      const [sender, receiver, amount] = event;
      if (address && sender !== address && receiver !== address) continue;
      transfers.push({ contractId: id, sender, receiver, amount, transaction });
    }
  return transfers.reverse();
}

/** All allowances with their current amounts, the last changed first */
export function allowances(
  chain: Chain,
  { owner, spender }: { owner?: string; spender?: string },
): Allowance[] {
  const latest = new Map<string, Allowance>();
  for (const transaction of chain.history.logged)
    for (const [contractId, log] of logsOf(transaction)) {
      const event = tokenApproved.decode(log) as [string, string, bigint] | undefined;
      if (!event) continue;
      const [from, to] = event;
      if ((owner && from !== owner) || (spender && to !== spender)) continue;
      const key = `${contractId}/${from}/${to}`;
      const box = chain.ledger.boxes.of(contractId).get(allowanceBox(from, to));
      latest.delete(key);
      latest.set(key, { contractId, owner: from, spender: to, amount: toBigInt(box), transaction });
    }
  return [...latest.values()].reverse();
}
