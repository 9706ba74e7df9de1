import {
  ABIMethod,
  type ABIType,
  makeApplicationNoOpTxnFromObject,
  makeAssetTransferTxnWithSuggestedParamsFromObject,
  makePaymentTxnWithSuggestedParamsFromObject,
  type SuggestedParams,
  type Transaction,
} from 'algosdk';

import type { NetworkService } from '@/services/network/NetworkService';
import { buildContractCall } from '@/services/transactions/create/contractCalls';
import type { Cost } from '@/services/transactions/review/cost';
import { isNft } from '@/services/transactions/review/describeTokenCall';
import type { TokenBalance } from './balancesAtRisk';
import { withToleranceHint } from './slippage';
import type { SwapQuote, SwapQuoteRequest } from './types';

/** A transaction at the end of the group that fails, together with the whole group, if the swap breaks its promise. */
export interface Guard {
  transaction: Transaction;
  /** What the swap would do to the user if this transaction fails. */
  objection: string;
  /** The same with an impossibly large amount. If the token's contract accepts this one, its guards prove nothing. */
  impossible?: Transaction;
}

interface GuardedSwap {
  request: SwapQuoteRequest;
  quote: SwapQuote;
  /** The account's balances before the swap. */
  balances: readonly TokenBalance[];
  /** The cost of the group without guards. */
  cost: Cost;
  network: NetworkService;
  params: SuggestedParams;
}

/**
 * Builds the guards: the allowances that the group gives are withdrawn at its end, and for each token that its
 * contracts could move, the account sends itself the balance that it must have by then. This fails if the balance is
 * lower.
 */
export async function buildGuards(swap: GuardedSwap): Promise<Guard[]> {
  const guards = await buildAllowanceGuards(swap);
  for (const { token, balance } of swap.balances) {
    const { inputTokenId, outputTokenId, amount } = swap.request;
    const isSold = token.id === inputTokenId;
    const isBought = token.id === outputTokenId;
    const minimum = isBought ? BigInt(swap.quote.minimumOutputAmount) : 0n;
    const required = balance + minimum - (isSold ? BigInt(amount) : 0n);
    if (required <= 0n) continue;
    const objection = isBought ? bringsLess(swap.quote) : isSold ? TAKES_MORE : TAKES_OTHERS;
    if (token.kind === 'native')
      guards.push({ objection, transaction: buildCoinGuard(required, swap, guards) });
    else if (token.kind === 'asa')
      guards.push({ objection, transaction: buildAssetGuard(token.id, required, swap) });
    else {
      const guard = await buildTokenGuard(token.id, { balance, required }, swap);
      guards.push({ objection, ...guard });
    }
  }
  return guards;
}

const bringsLess = (quote: SwapQuote) =>
  withToleranceHint(
    'you would get less than the promised minimum, perhaps because the price has moved',
    quote,
  );
const TAKES_MORE = 'it would take more than you entered';
const TAKES_OTHERS = 'it would also take other money of yours';

const [TRANSFER, APPROVE] = [
  'arc200_transfer(address,uint256)bool',
  'arc200_approve(address,uint256)bool',
].map((signature) => ABIMethod.fromSignature(signature)) as [ABIMethod, ABIMethod];

async function buildAllowanceGuards({
  cost,
  request,
  params,
  network,
}: GuardedSwap): Promise<Guard[]> {
  const guards = new Map<string, Guard>();
  for (const { what, spender } of cost.allowed) {
    const contractId = isNft(what) ? what.contractId : what.token.id;
    const call = { contractId, sender: request.userAddress, method: APPROVE, args: [spender, 0n] };
    const transaction = await buildContractCall(call, params, network);
    guards.set(`${contractId} ${spender}`, { transaction, objection: TAKES_OTHERS });
  }
  return [...guards.values()];
}

/** The account's own payments and fees are deducted from the amount, as the review shows them before the user signs. */
function buildCoinGuard(
  required: bigint,
  { cost, request, params }: GuardedSwap,
  guards: Guard[],
): Transaction {
  const sender = request.userAddress;
  const pay = (amount: bigint, suggestedParams: SuggestedParams) =>
    makePaymentTxnWithSuggestedParamsFromObject({
      sender,
      receiver: sender,
      amount,
      suggestedParams,
    });
  const { fee } = pay(required, params);
  const sent = cost.sent.find(({ token }) => token.kind === 'native')?.amount ?? 0n;
  const fees = guards.reduce((sum, guard) => sum + guard.transaction.fee, cost.fee + fee);
  return pay(required - sent - fees, { ...params, flatFee: true, fee });
}

const buildAssetGuard = (assetIndex: number, amount: bigint, { request, params }: GuardedSwap) =>
  makeAssetTransferTxnWithSuggestedParamsFromObject({
    sender: request.userAddress,
    receiver: request.userAddress,
    assetIndex,
    amount,
    suggestedParams: params,
  });

async function buildTokenGuard(
  contractId: number,
  { balance, required }: { balance: bigint; required: bigint },
  { request, params, network }: GuardedSwap,
) {
  const sender = request.userAddress;
  // The box references are found by simulating the transfer of the current balance
  const call = { contractId, sender, method: TRANSFER, args: [sender, balance] };
  const { boxes, appArgs } = (await buildContractCall(call, params, network)).applicationCall!;
  const transfer = (amount: bigint) =>
    makeApplicationNoOpTxnFromObject({
      sender,
      appIndex: contractId,
      appArgs: [...appArgs.slice(0, 2), (TRANSFER.args[1]!.type as ABIType).encode(amount)],
      boxes: [...boxes],
      suggestedParams: params,
    });
  return { transaction: transfer(required), impossible: transfer(IMPOSSIBLE) };
}

const IMPOSSIBLE = 2n ** 255n;
