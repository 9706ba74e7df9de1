import { NetworkService } from '@/services/network/NetworkService';
import type { NetworkId } from '@/services/network/networks';
import { getFreshParams } from '@/services/transactions/create/building';
import { ContractRefusal } from '@/services/transactions/create/contractCalls';
import { MAX_GROUP_SIZE } from '@/services/transactions/review/batchRisks';
import { type Cost, costsOf } from '@/services/transactions/review/cost';
import { decodeEntry } from '@/services/transactions/review/reviewTransactions';
import { leaseFor } from '@/services/transactions/send/lease';
import { groupKey } from '@/services/transactions/send/signedGroups';
import { refuseFor } from './checkedQuote';
import { buildGuards } from './guards';
import { type Held, readReach } from './reach';
import { extendGroup } from './regroup';
import { simulationsOn } from './simulation';
import { tryOut, UNBOUND } from './tryOut';
import { SwapServiceError, type SwapQuote, type SwapQuoteRequest, type SwapToken } from './types';

type SwapTokens = Record<'input' | 'output', SwapToken>;

/** A group that may be signed: the chain holds it to what the quote promised. */
export interface PreparedSwap {
  /** Base64, in its order. */
  transactions: string[];
  /** To be asked before it is sent. Fails when the account has something else by now, by which the promise was measured. */
  check(): Promise<void>;
}

/** Made when the user wants to review the swap. Fails with the reason when it should not be signed. */
export async function prepareSwap(
  networkId: NetworkId,
  request: SwapQuoteRequest,
  quote: SwapQuote,
  tokens: SwapTokens,
  /** "10 ZUN for UNIT": the chain takes only one that is called so, until its person knows of it. */
  summary: string,
): Promise<PreparedSwap> {
  const { userAddress: address, outputTokenId } = request;
  const refuse = (objection: string): never => refuseFor(objection, networkId);
  const network = NetworkService.getInstance(networkId).pinned();
  const misstated = await checkDecimals(tokens, address, network);
  if (misstated) refuse(misstated);
  const simulate = simulationsOn(network, address);
  const params = await getFreshParams(network);
  const group = quote.unsignedTransactions.map((entry) => decodeEntry(entry).txn!);
  const own = group.filter(({ sender }) => sender.toString() === address);
  const look = () => readReach({ group, address, outputTokenId, network, simulate, params });

  const { held, hasNfts } = await look();
  if (hasNfts) refuse('it would do more than swap');
  if (!held.some(({ token }) => token.id === outputTokenId)) refuse(UNBOUND);
  const minimum = BigInt(quote.minimumOutputAmount);
  const [cost] = costsOf(own) as [Cost];
  const guards = await buildGuards({ request, minimum, held, cost, network, params }).catch(
    (error) => (error instanceof ContractRefusal ? refuse(UNBOUND) : Promise.reject(error)),
  );
  const key = groupKey({ purpose: 'swap', address, networkId });
  Object.assign(guards.at(-1)!.transaction, { lease: await leaseFor({ key, summary }) });
  const offered = quote.unsignedTransactions;
  if (offered.length + guards.length > MAX_GROUP_SIZE) refuse(UNBOUND);
  const transactions = await extendGroup(
    quote,
    guards.map(({ transaction }) => transaction),
  );
  if (!transactions) return refuse(UNBOUND);
  const objection = await tryOut({ offered, guarded: transactions, guards, address, simulate });
  if (objection) refuse(objection);
  return {
    transactions,
    async check() {
      if (isEqual(held, (await look()).held)) return;
      throw new SwapServiceError(
        'Your balance has changed in the meantime. Look at the new price and try again. Nothing was sent.',
      );
    },
  };
}

const isEqual = (before: readonly Held[], now: readonly Held[]) =>
  before.length === now.length &&
  before.every(({ token, had }) =>
    now.some((held) => held.token.id === token.id && held.had === had),
  );

/** With other decimals than it has, a little of a token looks like a lot, or a lot like a little. */
async function checkDecimals(
  { input, output }: SwapTokens,
  asker: string,
  network: NetworkService,
): Promise<string | undefined> {
  const [sold, bought] = await Promise.all(
    [input, output].map(({ id }) => network.getDecimals(id, asker)),
  );
  if (sold === undefined || bought === undefined)
    return 'nobody can tell how much it would really move';
  if (sold !== input.decimals) return 'you would pay another amount than you entered';
  return bought === output.decimals ? undefined : 'you would get another amount than is shown';
}
