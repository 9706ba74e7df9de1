import type { Transaction } from 'algosdk';

import { getNetworkDisplayName, type NetworkId } from '@/services/network/networks';
import { isHolding } from '@/services/transactions/check/accountState';
import { asSingle } from '@/services/transactions/create/building';
import { describeOutcome, type SendOutcome } from '@/services/transactions/send/outcome';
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

/** Sends an opt-in or an opt-out. Rejects if it is refused. It is only done once `isConfirmed` is true. */
export async function changeHolding(change: HoldingChange): Promise<SendOutcome> {
  const { wanted, assetId, address, networkId } = change;
  const key = [wanted, address, assetId, networkId].join(':');
  const build = async () => asSingle(await change.build());
  const isInEffect = async () =>
    (await isHolding(address, assetId, networkId)) === (wanted === 'held');
  const summary = `asset ${assetId} on ${getNetworkDisplayName(networkId)}`;
  const request = { key, build, networkId, attempts: 1, isInEffect, summary };
  const outcome = await sendOnce(request, change);
  if (outcome.status === 'refused') throw new Error(describeOutcome(outcome).message);
  return outcome;
}
