import type { Transaction } from 'algosdk';

import type { NetworkId } from '@/services/network/networks';
import { asSingle } from '@/services/transactions/create/building';
import { acknowledgeOutcome } from '@/services/transactions/send/journal';
import { describeOutcome, type SendOutcome } from '@/services/transactions/send/outcome';
import { sendOnce } from '@/services/transactions/send/sending';
import type { SigningCallbacks } from '@/services/transactions/types';
import { readAsaAccount } from './asaHolding';

interface HoldingChange {
  wanted: 'held' | 'removed';
  assetId: number;
  address: string;
  networkId: NetworkId;
  pin?: string;
  callbacks?: SigningCallbacks;
  build: () => Promise<Transaction>;
}

/** Sends an opt-in or a removal. A refusal is a failure; only `isConfirmed` says that it has happened. */
export async function changeHolding(
  change: HoldingChange,
  isSecondTry = false,
): Promise<SendOutcome> {
  const { wanted, assetId, address, networkId } = change;
  const key = [wanted, address, assetId, networkId].join(':');
  const build = async () => asSingle(await change.build());
  const outcome = await sendOnce({ key, build, networkId, attempts: 1 }, change);
  if (outcome.status === 'refused') throw new Error(describeOutcome(outcome).message);
  if (outcome.status !== 'sentEarlier' || !outcome.isConfirmed) return outcome;

  // Unlike a payment, this has a result that can be looked at: the earlier one stands, or was undone since
  const { holding } = await readAsaAccount(address, assetId, networkId);
  if ((holding !== undefined) === (wanted === 'held'))
    return { status: 'sent', transactionId: outcome.transactionId, isConfirmed: true };
  // Nobody has agreed to more signatures than it takes, whatever a node tells of earlier ones
  if (isSecondTry) return outcome;
  await acknowledgeOutcome(outcome);
  return changeHolding(change, true);
}
