import {
  ABIMethod,
  type ABIType,
  assignGroupID,
  makeApplicationNoOpTxnFromObject,
  makePaymentTxnWithSuggestedParamsFromObject,
  type SuggestedParams,
  type Transaction,
} from 'algosdk';

import { statusOf } from '@/services/network/api/failures';
import type { NetworkService } from '@/services/network/NetworkService';
import { nativeCoin, type Token } from '@/services/transactions/review/types';
import type { Simulate } from './simulation';

export interface Held {
  token: Token;
  had: bigint;
}

interface Question {
  group: readonly Transaction[];
  address: string;
  outputTokenId: number;
  network: NetworkService;
  simulate: Simulate;
  params: SuggestedParams;
}

/**
 * What the contracts that a group calls could move of the account's, whatever they were seen to do, and what it has
 * of the token that it buys. The coin and most assets leave only by what the account itself sends.
 */
export async function readReach(question: Question): Promise<{ held: Held[]; hasNfts: boolean }> {
  const { group, outputTokenId } = question;
  const { contracts, assets } = namedIn(group);
  if (outputTokenId !== 0) for (const named of [contracts, assets]) named.add(outputTokenId);
  const [tokens, nfts, holdings] = await Promise.all([
    Promise.all([...contracts].map((id) => readTokens(id, question))),
    Promise.all([...contracts].map((id) => askContract(id, NFTS, question))),
    Promise.all([...assets].map((id) => readAsset(id, question))),
  ]);
  const coin = outputTokenId === 0 && {
    token: nativeCoin,
    had: await question.network.getCoinAmount(question.address),
  };
  return {
    held: [...tokens, ...holdings, coin].filter((held) => !!held),
    hasNfts: nfts.some((count) => !!count),
  };
}

/** A program reaches no contract and no asset that its group doesn't name. */
function namedIn(group: readonly Transaction[]) {
  const contracts = new Set<number>();
  const assets = new Set<number>();
  const add = (ids: Set<number>, id?: bigint | number) => void (id && ids.add(Number(id)));
  for (const { applicationCall: call, assetTransfer } of group) {
    add(assets, assetTransfer?.assetIndex);
    if (!call) continue;
    for (const id of [call.appIndex, ...call.foreignApps]) add(contracts, id);
    for (const { appIndex } of call.boxes) add(contracts, appIndex);
    for (const id of call.foreignAssets) add(assets, id);
    for (const { appIndex, assetIndex, box, holding, locals } of call.access) {
      for (const id of [appIndex, box?.appIndex, locals?.appIndex]) add(contracts, id);
      for (const id of [assetIndex, holding?.assetIndex]) add(assets, id);
    }
  }
  return { contracts, assets };
}

const [TOKENS, NFTS] = ['arc200_balanceOf(address)uint256', 'arc72_balanceOf(address)uint256'].map(
  (signature) => ABIMethod.fromSignature(signature),
) as [ABIMethod, ABIMethod];
const RETURN_PREFIX_LENGTH = 4;

async function readTokens(id: number, question: Question): Promise<Held | undefined> {
  const had = await askContract(id, TOKENS, question);
  const matters = had || id === question.outputTokenId;
  return had !== undefined && matters ? { token: { kind: 'arc200', id }, had } : undefined;
}

/** Nothing from a contract that doesn't know the question. */
async function askContract(
  appIndex: number,
  method: ABIMethod,
  { address, simulate, params }: Question,
): Promise<bigint | undefined> {
  const paying = (count: number) => ({
    sender: address,
    suggestedParams: { ...params, flatFee: true, fee: BigInt(params.minFee) * BigInt(count) },
  });
  // Of its own, so that an account without a coin to spare is not taken for a contract's no
  const payment = makePaymentTxnWithSuggestedParamsFromObject({
    ...paying(2),
    receiver: address,
    amount: 0,
  });
  const about = (method.args[0]!.type as ABIType).encode(address);
  const appArgs = [method.getSelector(), about];
  const call = makeApplicationNoOpTxnFromObject({ ...paying(0), appIndex, appArgs });
  const { results, failure, failedAt } = await simulate(assignGroupID([payment, call]), true);
  if (failedAt === 0) throw failure!;
  const answer = failure ? undefined : results[1]?.logs?.at(-1)?.slice(RETURN_PREFIX_LENGTH);
  const type = method.returns.type as ABIType;
  return answer?.length === type.byteLen() ? (type.decode(answer) as bigint) : undefined;
}

/**
 * An asset that may be taken back from its holders can be a contract's to move, which then waits for their call.
 */
async function readAsset(id: number, question: Question): Promise<Held | undefined> {
  const { address, outputTokenId, network } = question;
  const algod = network.getAlgodClient();
  const asset = (await algod.getAssetByID(id).do().catch(unlessMissing))?.params;
  if (!asset || (id !== outputTokenId && !asset.clawback)) return undefined;
  const account = await algod.accountAssetInformation(address, id).do().catch(unlessMissing);
  const had = account?.assetHolding?.amount ?? 0n;
  return had || id === outputTokenId ? { token: { kind: 'asa', id }, had } : undefined;
}

function unlessMissing(error: unknown): undefined {
  if (statusOf(error) !== 404) throw error;
}
