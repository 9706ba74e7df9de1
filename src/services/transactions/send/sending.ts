import type { Transaction } from 'algosdk';

import { LedgerUserRejectedError } from '@/services/model/errors';
import type { NetworkId } from '@/services/network/networks';
import { NetworkService } from '@/services/network/NetworkService';
import { SubmissionError } from '@/services/network/node/SubmissionError';
import { isCurrent, SigningCancelledError } from '@/services/transactions/cancellation';
import { fateOf } from './fate';
import { signWithRecovery } from '@/services/transactions/sign/signing';
import { outcomeUnknown, submitWithRetries } from './submitting';
import { transactionCache } from './transactionCache';
import type { BuiltTransaction, SigningCallbacks } from '@/services/transactions/types';
import { unsettledSends } from './unsettledSends';

/** Somebody who asks again that soon wants the same payment to succeed; later it may be another one. */
const RETRY_MS = 10 * 60_000;

/** An earlier, equal request did succeed, which nobody was told. The next one is a payment of its own. */
export class AlreadySentError extends Error {
  override readonly name = 'AlreadySentError';

  constructor(age: number) {
    const minutes = Math.round(age / 60_000);
    super(
      `Nothing was sent now: the same transaction already went out ${minutes} minutes ago. To send it a second time, authorize it again.`,
    );
  }
}

export interface Sending {
  /** Equal for two requests only when they ask for the same. */
  key: string;
  build: () => Promise<BuiltTransaction>;
  /** The account that signs. */
  address: string;
  pin?: string;
  /** Signs in place of the keys that this phone reaches by itself. */
  sign?: (transactions: readonly Transaction[]) => Promise<Uint8Array[]>;
  networkId?: NetworkId;
  callbacks?: SigningCallbacks;
  attempts?: number;
  /** Called once the transaction is sent, whether or not anybody still waits for it. */
  onSent?: (transactionId: string) => Promise<void>;
}

interface Run {
  outcome: Promise<string>;
  submitted: boolean;
}

const underWay = new Map<string, Run>();

/**
 * Builds, signs and submits, and gives the transaction id.
 *
 * One request is one payment until its maker has heard how it ended. Asked again while it is under way,
 * it is joined; asked again after its outcome was lost, the same transaction is brought to its end. Only
 * after that is an equal request another payment.
 */
export async function sendOnce(sending: Sending): Promise<string> {
  const { key, callbacks } = sending;
  for (;;) {
    const run = underWay.get(key) ?? start(sending);
    if (run.submitted) callbacks?.onNetworkSubmit?.();
    try {
      const id = await run.outcome;
      if (isCurrent(callbacks)) {
        // Told before it is forgotten: an app ended in between repeats the news, not the payment
        callbacks?.onNetworkConfirmed?.(id);
        await unsettledSends.forget(key);
      }
      return id;
    } catch (error) {
      // When the one joined was withdrawn before it submitted anything, this one takes its place
      if (!(error instanceof SigningCancelledError) || !isCurrent(callbacks)) throw error;
    }
  }
}

function start(sending: Sending): Run {
  const run: Run = { submitted: false, outcome: Promise.resolve('') };
  underWay.set(sending.key, run);
  run.outcome = send(sending, () => {
    run.submitted = true;
    sending.callbacks?.onNetworkSubmit?.();
  }).finally(() => underWay.delete(sending.key));
  return run;
}

async function send(sending: Sending, onSubmit: () => void): Promise<string> {
  const { key, onSent } = sending;
  const network = NetworkService.getInstance(sending.networkId).pinned();
  const earlier = await findUnsettled(key, network);
  let id: string;
  if (earlier?.isSent) {
    onSubmit();
    id = earlier.transactions[0]!.txID();
  } else {
    id = await signAndSubmit(sending, network, onSubmit, earlier?.transactions);
  }
  transactionCache.delete(key);
  await onSent?.(id);
  return id;
}

async function findUnsettled(key: string, network: NetworkService) {
  const unsettled = await unsettledSends.find(key);
  if (!unsettled) return undefined;
  const { transactions, timestamp } = unsettled;
  const first = transactions[0]!;
  const fate = await fateOf(first, network).catch((error) => {
    throw outcomeUnknown(first.txID(), error);
  });
  const age = Date.now() - timestamp;
  const isOver = fate === 'expired' || (fate === 'sent' && age > RETRY_MS);
  if (!isOver) return { transactions, isSent: fate === 'sent' };
  transactionCache.delete(key);
  await unsettledSends.forget(key);
  if (fate === 'sent') throw new AlreadySentError(age);
  return undefined;
}

async function signAndSubmit(
  sending: Sending,
  network: NetworkService,
  onSubmit: () => void,
  earlier?: Transaction[],
): Promise<string> {
  const { key, callbacks, attempts = 3 } = sending;
  const transactions = earlier ?? (await build(sending));
  const first = transactions[0]!;
  const signing =
    sending.sign?.(transactions) ??
    signWithRecovery({ ...sending, networkId: network.getCurrentNetworkId(), transactions });
  const signed = await signing.catch((error) => {
    // The earlier attempt may still be on its way, so nothing can be said to have failed
    throw earlier && !isWithdrawal(error) ? outcomeUnknown(first.txID(), error) : error;
  });

  await unsettledSends.remember(key, transactions);
  if (!isCurrent(callbacks)) {
    if (!earlier) await unsettledSends.forget(key);
    throw new SigningCancelledError();
  }
  onSubmit(); // from here on it can't be taken back
  try {
    return await submitWithRetries({
      signed,
      transaction: first,
      network,
      attempts,
      mayHaveArrived: earlier !== undefined,
      callbacks,
    });
  } catch (error) {
    if (error instanceof SubmissionError && error.code === 'refused') {
      transactionCache.delete(key);
      await unsettledSends.forget(key);
    }
    throw error;
  }
}

const isWithdrawal = (error: unknown) =>
  error instanceof SigningCancelledError || error instanceof LedgerUserRejectedError;

async function build({ key, build }: Sending): Promise<Transaction[]> {
  let built = transactionCache.get(key);
  if (!built) transactionCache.set(key, (built = await build()));
  return built.transactions ?? [built.txn];
}
