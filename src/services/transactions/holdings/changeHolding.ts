import type { Transaction } from 'algosdk';

import type { NetworkId } from '@/services/network/networks';
import { asSingle } from '@/services/transactions/create/building';
import { acknowledgeOutcome } from '@/services/transactions/send/journal';
import { describeOutcome, type SendOutcome } from '@/services/transactions/send/outcome';
import { sendOnce } from '@/services/transactions/send/sendOnce';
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

/** Sends an opt-in or an opt-out. Rejects if it is refused. It is only done once `isConfirmed` is true. */
export async function changeHolding(
  change: HoldingChange,
  isSecondAttempt = false,
): Promise<SendOutcome> {
  const { wanted, assetId, address, networkId } = change;
  const key = [wanted, address, assetId, networkId].join(':');
  const build = async () => asSingle(await change.build());
  const outcome = await sendOnce({ key, build, networkId, attempts: 1 }, change);
  if (outcome.status === 'refused') throw new Error(describeOutcome(outcome).message);
  if (outcome.status !== 'sentEarlier' || !outcome.isConfirmed) return outcome;

  // Unlike for a payment, the result can be read: the earlier transaction still applies, or was reversed since
  const { holding } = await readAsaAccount(address, assetId, networkId);
  if ((holding !== undefined) === (wanted === 'held'))
    return { status: 'sent', transactionId: outcome.transactionId, isConfirmed: true };
  // Sign at most twice, even if a dishonest node always reports earlier transactions
  if (isSecondAttempt) return outcome;
  await acknowledgeOutcome(outcome);
  return changeHolding(change, true);
}
