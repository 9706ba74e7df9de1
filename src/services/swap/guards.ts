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
import type { Held } from './reach';
import type { SwapQuoteRequest } from './types';

/** A transaction at the end of a group that the chain refuses, and the group with it, unless a promise is kept. */
export interface Guard {
  transaction: Transaction;
  /** What happens to whoever signs, where it is refused. */
  objection: string;
  /** The same for more than there can be. A token's contract that takes this one can hold nobody to anything. */
  impossible?: Transaction;
}

interface Promised {
  request: SwapQuoteRequest;
  minimum: bigint;
  held: readonly Held[];
  /** Of the group without guards. */
  cost: Cost;
  network: NetworkService;
  params: SuggestedParams;
}

/**
 * No allowance outlives the group, and of each token within a contract's reach the account then has what it had, less
 * what is sold and more what is bought. A transfer to oneself fails unless that much is there.
 */
export async function buildGuards(promised: Promised): Promise<Guard[]> {
  const guards = await endAllowances(promised);
  for (const { token, had } of promised.held) {
    const { inputTokenId, outputTokenId, amount } = promised.request;
    const isSold = token.id === inputTokenId;
    const isBought = token.id === outputTokenId;
    const least = had + (isBought ? promised.minimum : 0n) - (isSold ? BigInt(amount) : 0n);
    if (least <= 0n) continue;
    const objection = isBought ? BRINGS_LESS : isSold ? TAKES_MORE : TAKES_OTHERS;
    if (token.kind === 'native')
      guards.push({ objection, transaction: keepCoins(least, promised, guards) });
    else if (token.kind === 'asa')
      guards.push({ objection, transaction: keepAsset(token.id, least, promised) });
    else guards.push({ objection, ...(await keepTokens(token.id, { had, least }, promised)) });
  }
  return guards;
}

const BRINGS_LESS = 'you would get less than the promised minimum';
const TAKES_MORE = 'it would take more than you entered';
const TAKES_OTHERS = 'it would also take other money of yours';

const [TRANSFER, APPROVE] = [
  'arc200_transfer(address,uint256)bool',
  'arc200_approve(address,uint256)bool',
].map((signature) => ABIMethod.fromSignature(signature)) as [ABIMethod, ABIMethod];

async function endAllowances({ cost, request, params, network }: Promised): Promise<Guard[]> {
  const guards = new Map<string, Guard>();
  for (const { what, spender } of cost.allowed) {
    const contractId = isNft(what) ? what.contractId : what.token.id;
    const call = { contractId, sender: request.userAddress, method: APPROVE, args: [spender, 0n] };
    const transaction = await buildContractCall(call, params, network);
    guards.set(`${contractId} ${spender}`, { transaction, objection: TAKES_OTHERS });
  }
  return [...guards.values()];
}

/** What the account itself pays besides the typed amount, fees and deposits, it has to see before it signs. */
function keepCoins(
  least: bigint,
  { cost, request, params }: Promised,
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
  const { fee } = pay(least, params);
  const sent = cost.sent.find(({ token }) => token.kind === 'native')?.amount ?? 0n;
  const fees = guards.reduce((sum, guard) => sum + guard.transaction.fee, cost.fee + fee);
  return pay(least - sent - fees, { ...params, flatFee: true, fee });
}

const keepAsset = (assetIndex: number, amount: bigint, { request, params }: Promised) =>
  makeAssetTransferTxnWithSuggestedParamsFromObject({
    sender: request.userAddress,
    receiver: request.userAddress,
    assetIndex,
    amount,
    suggestedParams: params,
  });

async function keepTokens(
  contractId: number,
  { had, least }: { had: bigint; least: bigint },
  { request, params, network }: Promised,
) {
  const sender = request.userAddress;
  // The boxes that it needs are found out with what is there already
  const call = { contractId, sender, method: TRANSFER, args: [sender, had] };
  const { boxes, appArgs } = (await buildContractCall(call, params, network)).applicationCall!;
  const transfer = (amount: bigint) =>
    makeApplicationNoOpTxnFromObject({
      sender,
      appIndex: contractId,
      appArgs: [...appArgs.slice(0, 2), (TRANSFER.args[1]!.type as ABIType).encode(amount)],
      boxes: [...boxes],
      suggestedParams: params,
    });
  return { transaction: transfer(least), impossible: transfer(IMPOSSIBLE) };
}

const IMPOSSIBLE = 2n ** 255n;
