import { ABIMethod } from 'algosdk';

import { simulateCall } from '@/services/network/node/contractSimulation';
import { NetworkService } from '@/services/network/NetworkService';
import type { NetworkId } from '@/services/network/networks';
import { withTimeLimit } from '@/utils/async/withTimeLimit';
import { readTokenLabel } from './tokenLabels';
import type { TransactionSummaryItem } from './types';

/** What the account owns in a contract, such as "aUSDC", by the contract's id. */
export type CalledTokens = ReadonlyMap<number, string>;

/** A contract that doesn't respond in time is left out. */
const TIMEOUT_MS = 5_000;

const [TOKEN_BALANCE, NFT_BALANCE] = [
  'arc200_balanceOf(address)uint256',
  'arc72_balanceOf(address)uint256',
].map((signature) => ABIMethod.fromSignature(signature)) as [ABIMethod, ABIMethod];

/**
 * Finds the tokens and NFT collections of the account among the contracts that it calls in a way that can't be
 * interpreted.
 */
export async function readCalledTokens(
  items: readonly TransactionSummaryItem[],
): Promise<CalledTokens> {
  const owned = new Map<number, string>();
  const calls = items.filter(({ isOwn, calledContract }) => isOwn && calledContract);
  const contracts = new Map(calls.map((item) => [item.calledContract!, item]));
  await Promise.all(
    Array.from(contracts, async ([id, { from, networkId }]) => {
      const name = networkId && (await nameHolding(id, from, networkId));
      if (name) owned.set(id, name);
    }),
  );
  return owned;
}

async function nameHolding(contractId: number, sender: string, networkId: NetworkId) {
  const algod = NetworkService.getInstance(networkId).getAlgodClient();
  const owns = async (method: ABIMethod) => {
    const call = { contractId, sender, method, args: [sender] };
    const balance = await withTimeLimit(simulateCall(call, algod), TIMEOUT_MS).catch(() => 0n);
    return typeof balance === 'bigint' && balance > 0n;
  };
  const [ownsTokens, ownsNfts] = await Promise.all([owns(TOKEN_BALANCE), owns(NFT_BALANCE)]);
  if (ownsNfts) return `NFTs of collection ${contractId}`;
  if (!ownsTokens) return undefined;
  const label = await readTokenLabel({ kind: 'arc200', id: contractId }, networkId, sender);
  return label?.symbol ?? `token ${contractId}`;
}

/** Adds a risk to each call that may take something which the account owns. */
export const withCalledTokens = (
  items: readonly TransactionSummaryItem[],
  owned: CalledTokens,
): TransactionSummaryItem[] =>
  items.map((item) => {
    const name = item.isOwn && owned.get(item.calledContract ?? 0);
    if (!name) return item;
    const risk = {
      title: `May move or give away your ${name}`,
      explanation: 'Nobody can tell what this call does with it, now or later.',
    };
    return { ...item, risks: [...item.risks, risk] };
  });
