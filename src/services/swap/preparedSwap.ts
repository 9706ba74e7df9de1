import type { SuggestedParams } from 'algosdk';

import { NetworkService } from '@/services/network/NetworkService';
import type { NetworkId } from '@/services/network/networks';
import { getFreshParams, MAX_GROUP_SIZE } from '@/services/transactions/create/building';
import { ContractRefusal } from '@/services/transactions/create/contractCalls';
import { type Cost, costsOf } from '@/services/transactions/review/cost';
import { decodeEntry } from '@/services/transactions/review/reviewTransactions';
import { journal } from '@/services/transactions/send/journal/journal';
import { chooseLease } from '@/services/transactions/send/prepare/lease';
import { type GroupIdentity, groupKey } from '@/services/transactions/send/signedGroups';
import { refuseSwap } from './checkedQuote';
import { buildGuards } from './guards';
import { type TokenBalance, readBalancesAtRisk } from './balancesAtRisk';
import { extendGroup } from './extendGroup';
import { createSimulator, type Simulate } from './simulation';
import { checkBySimulation, findOwnFailure, NOT_ENFORCEABLE } from './checkBySimulation';
import { SwapServiceError, type SwapQuote, type SwapQuoteRequest, type SwapToken } from './types';

type SwapTokens = Record<'input' | 'output', SwapToken>;

/** A group that can be signed: with its guards, it fails unless the quote's promise is kept. */
export interface PreparedSwap {
  /** Base64, in group order. */
  transactions: string[];
  /** What the account has of the bought token, in base units. With the guards, this tells what the swap adds at least. */
  guardedBalance: { tokenId: number; amount: string };
  /**
   * Call this before sending. Rejects if a balance has changed since, as the guards were calculated from the balances.
   */
  check(): Promise<void>;
}

/** Called when the user reviews the swap. Rejects with the reason if it must not be signed. */
export async function prepareSwap(
  networkId: NetworkId,
  request: SwapQuoteRequest,
  quote: SwapQuote,
  tokens: SwapTokens,
  /** Part of the lease, which prevents a second equal swap unless the user has chosen to repeat the first one. */
  identity: GroupIdentity,
): Promise<PreparedSwap> {
  const address = request.userAddress;
  const network = NetworkService.getInstance(networkId).pinned();
  const decimalsObjection = await checkDecimals(tokens, address, network);
  if (decimalsObjection) refuseSwap(decimalsObjection, networkId);
  const simulate = createSimulator(network, address);
  const params = await getFreshParams(network);
  try {
    return await addGuards({ networkId, request, quote, identity, network, simulate, params });
  } catch (error) {
    if (!(error instanceof SwapServiceError)) throw error;
    // If the provider's group fails even without guards, the reason for that tells the user more
    const guardFee = BigInt(params.minFee);
    throw (await findOwnFailure(quote, { address, simulate, guardFee })) ?? error;
  }
}

interface SwapToGuard {
  networkId: NetworkId;
  request: SwapQuoteRequest;
  quote: SwapQuote;
  identity: GroupIdentity;
  network: NetworkService;
  simulate: Simulate;
  params: SuggestedParams;
}

async function addGuards({
  networkId,
  request,
  quote,
  identity,
  network,
  simulate,
  params,
}: SwapToGuard): Promise<PreparedSwap> {
  const { userAddress: address, outputTokenId } = request;
  const refuse = (objection: string): never => refuseSwap(objection, networkId);
  const group = quote.unsignedTransactions.map((entry) => decodeEntry(entry).txn!);
  const own = group.filter(({ sender }) => sender.toString() === address);
  const readBalances = () =>
    readBalancesAtRisk({ group, address, outputTokenId, network, simulate, params });

  const { balances, hasNfts } = await readBalances();
  if (hasNfts) refuse('it would do more than swap');
  const bought = balances.find(({ token }) => token.id === outputTokenId);
  if (!bought) return refuse(NOT_ENFORCEABLE);
  const [cost] = costsOf(own) as [Cost];
  const guards = await buildGuards({ request, quote, balances, cost, network, params }).catch(
    (error) => (error instanceof ContractRefusal ? refuse(NOT_ENFORCEABLE) : Promise.reject(error)),
  );
  const key = groupKey({ purpose: 'swap', address, networkId });
  Object.assign(
    guards.at(-1)!.transaction,
    chooseLease(await journal.findAll(), { key, ...identity }),
  );
  const original = quote.unsignedTransactions;
  if (original.length + guards.length > MAX_GROUP_SIZE) refuse(NOT_ENFORCEABLE);
  const transactions = await extendGroup(
    quote,
    guards.map(({ transaction }) => transaction),
  );
  if (!transactions) return refuse(NOT_ENFORCEABLE);
  const objection = await checkBySimulation({
    original,
    guarded: transactions,
    guards,
    address,
    simulate,
  });
  if (objection) refuse(objection);
  return {
    transactions,
    guardedBalance: { tokenId: outputTokenId, amount: String(bought.balance) },
    async check() {
      if (isEqual(balances, (await readBalances()).balances)) return;
      throw new SwapServiceError(
        'Your balance has changed in the meantime. Look at the new price and try again. Nothing was sent.',
      );
    },
  };
}

const isEqual = (before: readonly TokenBalance[], now: readonly TokenBalance[]) =>
  before.length === now.length &&
  before.every(({ token, balance }) =>
    now.some((other) => other.token.id === token.id && other.balance === balance),
  );

/** With wrong decimals from the provider, the app would show or send wrong amounts. */
async function checkDecimals(
  { input, output }: SwapTokens,
  address: string,
  network: NetworkService,
): Promise<string | undefined> {
  const [sold, bought] = await Promise.all(
    [input, output].map(({ id }) => network.getDecimals(id, address)),
  );
  if (sold === undefined || bought === undefined)
    return 'nobody can tell how much it would really move';
  if (sold !== input.decimals) return 'you would pay another amount than you entered';
  return bought === output.decimals ? undefined : 'you would get another amount than is shown';
}
