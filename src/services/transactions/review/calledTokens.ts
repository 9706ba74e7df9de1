import { ABIMethod } from 'algosdk';

import { statusOf } from '@/services/network/api/failures';
import { simulateCall } from '@/services/network/node/contractSimulation';
import { RateLimit } from '@/services/network/node/rateLimit';
import { NetworkService } from '@/services/network/NetworkService';
import { withTimeLimit } from '@/utils/async/withTimeLimit';
import { RequestFailure } from '@/utils/errors/RequestFailure';
import { readTokenLabel } from './tokenLabels';
import type { Risk, TransactionSummaryItem } from './types';

/**
 * What each call that can't be interpreted may take, by `callKey`. Undefined if the account owns nothing in the
 * contract.
 */
export type CallRisks = ReadonlyMap<string, Risk | undefined>;

const TIMEOUT_MS = 5_000;

const [TOKEN_BALANCE, NFT_BALANCE] = [
  'arc200_balanceOf(address)uint256',
  'arc72_balanceOf(address)uint256',
].map((signature) => ABIMethod.fromSignature(signature)) as [ABIMethod, ABIMethod];

const callKey = ({ from, networkId, calledContract }: TransactionSummaryItem) =>
  `${from} ${networkId} ${calledContract}`;

const isToCheck = ({ isOwn, networkId, calledContract }: TransactionSummaryItem): boolean =>
  isOwn && !!networkId && !!calledContract;

/** Finds out which of the contracts are tokens or NFT collections of the account. */
export async function readCallRisks(items: readonly TransactionSummaryItem[]): Promise<CallRisks> {
  const calls = new Map(items.filter(isToCheck).map((item) => [callKey(item), item]));
  const rateLimit = new RateLimit();
  return new Map(
    await Promise.all(
      Array.from(calls, async ([key, item]) => [key, await findRisk(item, rateLimit)] as const),
    ),
  );
}

async function findRisk(
  item: TransactionSummaryItem,
  rateLimit: RateLimit,
): Promise<Risk | undefined> {
  const { from: sender, calledContract: contractId = 0, networkId } = item;
  const algod = NetworkService.getInstance(networkId).getAlgodClient();
  const owns = async (method: ABIMethod) => {
    const call = { contractId, sender, method, args: [sender] };
    const reading = rateLimit.run(() => simulateCall(call, algod));
    // Another contract doesn't know the method
    const balance = await withTimeLimit(reading, TIMEOUT_MS).catch((error) =>
      isUncertain(error) ? undefined : 0n,
    );
    return balance === undefined ? undefined : typeof balance === 'bigint' && balance > 0n;
  };
  const [ownsTokens, ownsNfts] = await Promise.all([owns(TOKEN_BALANCE), owns(NFT_BALANCE)]);
  if (ownsNfts) return mayTake(`NFTs of collection ${contractId}`);
  if (ownsTokens) {
    const token = { kind: 'arc200', id: contractId } as const;
    const label = await withTimeLimit(readTokenLabel(token, networkId!, sender), TIMEOUT_MS);
    return mayTake(label?.symbol ?? `token ${contractId}`);
  }
  return [ownsTokens, ownsNfts].includes(undefined) ? notChecked(contractId) : undefined;
}

/**
 * The node has failed, or the account lacks the coins for the simulation. The author of a request can cause both: with
 * many calls, or by paying the fee for the account.
 */
const isUncertain = (error: Error): boolean =>
  error instanceof RequestFailure || !!statusOf(error) || /overspend|below min/.test(error.message);

const mayTake = (name: string): Risk => ({
  title: `May move or give away your ${name}`,
  explanation: 'Nobody can tell what this call does with it, now or later.',
});

const notChecked = (contractId: number): Risk => ({
  title: 'Could not be checked',
  explanation: `If application ${contractId} is a token of yours, this call may move it or give it away.`,
});

/** Adds its risk to each call that may take something which the account owns. */
export const withCallRisks = (
  items: readonly TransactionSummaryItem[],
  callRisks: CallRisks,
): TransactionSummaryItem[] =>
  items.map((item) => {
    const risk = isToCheck(item) && callRisks.get(callKey(item));
    return risk ? { ...item, risks: [...item.risks, risk] } : item;
  });

/** Whether all calls have been checked. */
export const areCallsChecked = (
  items: readonly TransactionSummaryItem[],
  callRisks: CallRisks,
): boolean => items.every((item) => !isToCheck(item) || callRisks.has(callKey(item)));
