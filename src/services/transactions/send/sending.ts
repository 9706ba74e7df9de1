import type { Transaction } from 'algosdk';

import type { NetworkId } from '@/services/network/networks';
import { NetworkService } from '@/services/network/NetworkService';
import { transactionCache } from '@/services/transactions/create/transactionCache';
import { assertCurrent } from '@/services/transactions/cancellation';
import { signWithRecovery } from '@/services/transactions/sign/signing';
import type { BuiltTransaction, SigningResult } from '@/services/transactions/types';
import { type Passage, passOnce } from './door';
import { describeOutcome, type SendOutcome } from './outcome';

export interface Sending extends Omit<Passage, 'network'> {
  build: () => Promise<BuiltTransaction>;
  /** What the user was shown, which `build` keeps to as well. */
  maxCost?: bigint;
  pin?: string;
  /** Signs in place of the keys that this phone reaches by itself. */
  sign?: (transactions: readonly Transaction[]) => Promise<Uint8Array[]>;
  networkId?: NetworkId;
}

/** Builds, signs and submits what the wallet makes itself. Fails only when nothing was submitted. */
export function sendOnce(sending: Sending): Promise<SendOutcome> {
  const { key, address, pin, callbacks } = sending;
  const network = NetworkService.getInstance(sending.networkId).pinned();
  const networkId = network.getCurrentNetworkId();
  return passOnce({ ...sending, network }, async () => {
    assertCurrent(callbacks);
    let built = transactionCache.get(key, sending.maxCost);
    if (!built) transactionCache.set(key, (built = await sending.build()));
    const transactions = built.transactions ?? [built.txn];
    const signed = await (sending.sign?.(transactions) ??
      signWithRecovery({ transactions, address, pin, networkId, callbacks }));
    transactionCache.delete(key); // the journal answers for it from here on
    return signed;
  });
}

/** Only what was sent now is a success, so a screen that reads no further never tells of too much. */
export function toSigningResult(outcome: SendOutcome): SigningResult {
  return outcome.status === 'sent'
    ? { success: true, transactionId: outcome.transactionId, outcome }
    : { success: false, error: new Error(describeOutcome(outcome).message), outcome };
}
