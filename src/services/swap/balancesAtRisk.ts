import {
  ABIMethod,
  type ABIType,
  assignGroupID,
  makeApplicationNoOpTxnFromObject,
  makePaymentTxnWithSuggestedParamsFromObject,
  type SuggestedParams,
  type Transaction,
} from 'algosdk';

import { ignoreNotFound } from '@/services/network/api/failures';
import type { NetworkService } from '@/services/network/NetworkService';
import { nativeCoin, type Token } from '@/services/transactions/review/types';
import type { Simulate } from './simulation';

export interface TokenBalance {
  token: Token;
  balance: bigint;
}

interface BalanceQuery {
  group: readonly Transaction[];
  address: string;
  outputTokenId: number;
  network: NetworkService;
  simulate: Simulate;
  params: SuggestedParams;
}

/**
 * Reads the balances of all tokens that the group's contracts could take from the account, and of the token that it
 * buys. Contracts can't take coins and most assets: these only leave with the account's own transactions.
 */
export async function readBalancesAtRisk(
  query: BalanceQuery,
): Promise<{ balances: TokenBalance[]; hasNfts: boolean }> {
  const { group, outputTokenId } = query;
  const { contracts, assets } = referencedIds(group);
  if (outputTokenId !== 0) for (const ids of [contracts, assets]) ids.add(outputTokenId);
  const [tokens, nftCounts, holdings] = await Promise.all([
    Promise.all([...contracts].map((id) => readTokenBalance(id, query))),
    Promise.all([...contracts].map((id) => readFromContract(id, NFT_BALANCE, query))),
    Promise.all([...assets].map((id) => readAssetBalance(id, query))),
  ]);
  const coin = outputTokenId === 0 && {
    token: nativeCoin,
    balance: await query.network.getCoinAmount(query.address),
  };
  return {
    balances: [...tokens, ...holdings, coin].filter((balance) => !!balance),
    hasNfts: nftCounts.some((count) => !!count),
  };
}

/** The ids of all contracts and assets that the group references. Its programs can't access any others. */
function referencedIds(group: readonly Transaction[]) {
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

const [TOKEN_BALANCE, NFT_BALANCE] = [
  'arc200_balanceOf(address)uint256',
  'arc72_balanceOf(address)uint256',
].map((signature) => ABIMethod.fromSignature(signature)) as [ABIMethod, ABIMethod];
const RETURN_PREFIX_LENGTH = 4;

async function readTokenBalance(
  id: number,
  query: BalanceQuery,
): Promise<TokenBalance | undefined> {
  const balance = await readFromContract(id, TOKEN_BALANCE, query);
  const isRelevant = balance || id === query.outputTokenId;
  return balance !== undefined && isRelevant
    ? { token: { kind: 'arc200', id }, balance }
    : undefined;
}

/** Undefined if the contract doesn't have this method. */
async function readFromContract(
  appIndex: number,
  method: ABIMethod,
  { address, simulate, params }: BalanceQuery,
): Promise<bigint | undefined> {
  const withFeeFor = (count: number) => ({
    sender: address,
    suggestedParams: { ...params, flatFee: true, fee: BigInt(params.minFee) * BigInt(count) },
  });
  // The fee is paid by a separate transaction. If that fails, the account lacks coins, and the contract didn't refuse
  const payment = makePaymentTxnWithSuggestedParamsFromObject({
    ...withFeeFor(2),
    receiver: address,
    amount: 0,
  });
  const argument = (method.args[0]!.type as ABIType).encode(address);
  const appArgs = [method.getSelector(), argument];
  const call = makeApplicationNoOpTxnFromObject({ ...withFeeFor(0), appIndex, appArgs });
  const { results, failure, failedAt } = await simulate(assignGroupID([payment, call]), true);
  if (failedAt === 0) throw failure!;
  const returned = failure ? undefined : results[1]?.logs?.at(-1)?.slice(RETURN_PREFIX_LENGTH);
  const type = method.returns.type as ABIType;
  return returned?.length === type.byteLen() ? (type.decode(returned) as bigint) : undefined;
}

/**
 * Except for the bought asset, only assets with a clawback address matter: this can be a contract, which could then
 * take the asset from the account.
 */
async function readAssetBalance(
  id: number,
  query: BalanceQuery,
): Promise<TokenBalance | undefined> {
  const { address, outputTokenId, network } = query;
  const algod = network.getAlgodClient();
  const asset = (await algod.getAssetByID(id).do().catch(ignoreNotFound))?.params;
  if (!asset || (id !== outputTokenId && !asset.clawback)) return undefined;
  const account = await algod.accountAssetInformation(address, id).do().catch(ignoreNotFound);
  const balance = account?.assetHolding?.amount ?? 0n;
  return balance || id === outputTokenId ? { token: { kind: 'asa', id }, balance } : undefined;
}
