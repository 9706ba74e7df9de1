import {
  ABIType,
  base64ToBytes,
  bytesToHex,
  decodeSignedTransaction,
  type modelsv2,
} from 'algosdk';

import { NetworkService } from '@/services/network/NetworkService';
import { simulateGroup } from '@/services/transactions/build/simulateGroup';
import { decodeEntry } from '@/services/transactions/review/reviewTransactions';
import { explainRefusal } from '@/services/transactions/refusals';
import { readTokenCall } from '@/services/transactions/review/tokenCalls';
import type { WantedSwap } from './objections';
import { SwapServiceError, type SwapQuote } from './types';

/** arc200_Transfer(address,address,uint256), with which a contract tells of all that it moves. */
const TRANSFER_EVENT = '7983c35c';
const transferred = ABIType.from('(address,address,uint256)');

/** Percent of the promised minimum. The rest may be a fee that the provider counts apart. */
const DELIVERED = 99n;

/** A node's refusal in words for whoever swaps. */
export const rewordRefusal = (reason: string) =>
  /logic eval error|rejected by/.test(reason)
    ? 'The exchange refused it. The price may have moved beyond your slippage tolerance, or your balance is too low.'
    : reason;

/**
 * Why a group that may be signed should not be, by what a node expects of it: nothing in the transactions
 * themselves says what the contracts do with what they get. Fails when the swap itself would.
 */
export async function objectionToOutcome(
  { unsignedTransactions, minimumOutputAmount }: SwapQuote,
  { networkId, userAddress, inputTokenId, outputTokenId, amount }: Omit<WantedSwap, 'round'>,
): Promise<string | undefined> {
  const group = unsignedTransactions.map((entry) => {
    const { txn, isSigned } = decodeEntry(entry);
    return isSigned ? decodeSignedTransaction(base64ToBytes(entry)) : txn!;
  });
  const outcome = await simulateGroup(group, NetworkService.getInstance(networkId));
  if (!outcome) throw new SwapServiceError('The network gave no answer. Nothing was sent.');
  if (outcome.failureMessage)
    throw new SwapServiceError(explainRefusal(rewordRefusal(outcome.failureMessage)));

  const gains = new Map<number, bigint>([[outputTokenId, 0n]]);
  for (const { id, from, to, units } of outcome.txnResults.flatMap((one) => moves(one.txnResult))) {
    if (from === to) continue;
    if (to === userAddress) gains.set(id, (gains.get(id) ?? 0n) + units);
    // What is paid in coins stands in the transactions, deposits among them
    if (from === userAddress && id !== 0) gains.set(id, (gains.get(id) ?? 0n) - units);
  }
  if (gains.get(outputTokenId)! * 100n < BigInt(minimumOutputAmount) * DELIVERED)
    return 'you would get less than the promised minimum';
  const allowed = (id: number) => (id === inputTokenId ? BigInt(amount) : 0n);
  if ([...gains].some(([id, gain]) => gain < -allowed(id)))
    return 'it would take more than you entered';
  const isUnused = (id?: number) => id !== undefined && !gains.has(id);
  if (unsignedTransactions.some((entry) => isUnused(allowanceIn(entry))))
    return 'it would let somebody take tokens that the swap does not need';
  return undefined;
}

/** The token that a member of the group lets others take. */
function allowanceIn(entry: string): number | undefined {
  const call = decodeEntry(entry).txn?.applicationCall;
  const id = Number(call?.appIndex);
  const isAllowance = call && readTokenCall(id, call.appArgs)?.risks?.some((risk) => risk.amount);
  return isAllowance ? id : undefined;
}

interface Move {
  /** An asset's or a contract's, or 0 for the coin. */
  id: number;
  from: string;
  to: string;
  units: bigint;
}

/** Everything that a transaction and those of its contracts move. */
function moves({ txn, logs, innerTxns }: modelsv2.PendingTransactionResponse): Move[] {
  const { sender, payment, assetTransfer, applicationCall } = txn.txn;
  const own: Move[] = [];
  const add = (id: number, from: unknown, to: unknown, units: bigint) =>
    own.push({ id, from: String(from), to: String(to), units });
  if (payment) add(0, sender, payment.receiver, payment.amount);
  if (assetTransfer) {
    const { assetIndex, assetSender, receiver, amount } = assetTransfer;
    add(Number(assetIndex), assetSender ?? sender, receiver, amount);
  }
  for (const log of (applicationCall && logs) ?? []) {
    if (bytesToHex(log.slice(0, 4)) !== TRANSFER_EVENT) continue;
    const [from, to, units] = transferred.decode(log.slice(4)) as [string, string, bigint];
    add(Number(applicationCall!.appIndex), from, to, units);
  }
  return [...own, ...(innerTxns ?? []).flatMap(moves)];
}
