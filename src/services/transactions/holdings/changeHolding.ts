import type { Transaction } from 'algosdk';

import { getNetworkDisplayName, type NetworkId } from '@/services/network/networks';
import { NetworkService } from '@/services/network/NetworkService';
import { isHolding } from '@/services/transactions/check/accountState';
import { asSingle } from '@/services/transactions/create/building';
import type { SendOutcome } from '@/services/transactions/send/tell/outcome';
import { describeOutcome } from '@/services/transactions/send/tell/outcomeTexts';
import { sendOnce } from '@/services/transactions/send/sendOnce';
import type { SigningCallbacks } from '@/services/transactions/types';

interface HoldingChange {
  wanted: 'held' | 'removed';
  assetId: number;
  address: string;
  networkId: NetworkId;
  pin?: string;
  callbacks?: SigningCallbacks;
  build: () => Promise<Transaction>;
}

/** Sends an opt-in or an opt-out. Rejects if it is refused. It is only done once it is confirmed. */
export async function changeHolding(change: HoldingChange): Promise<SendOutcome> {
  const { wanted, assetId, address, networkId } = change;
  const key = ['holding', address, assetId, networkId].join(':');
  const build = async () => asSingle(await change.build());
  const isInEffect = async () =>
    (await isHolding(address, assetId, networkId)) === (wanted === 'held');
  const verb = wanted === 'held' ? 'add' : 'remove';
  const name = await readName(assetId, networkId);
  const summary = `${verb} ${name} on ${getNetworkDisplayName(networkId)}`;
  const request = { key, content: wanted, build, networkId, attempts: 1, isInEffect, summary };
  const outcome = await sendOnce(request, change);
  if (outcome.status === 'refused') throw new Error(describeOutcome(outcome).message);
  return outcome;
}

/** Its id if the network doesn't say. */
async function readName(assetId: number, networkId: NetworkId): Promise<string> {
  const reading = NetworkService.getInstance(networkId).getAssetParameters([assetId]);
  const found = await reading.catch(() => undefined);
  return found?.get(assetId)?.name || `asset ${assetId}`;
}
