import {
  ABIType,
  base64ToBytes,
  bytesToHex,
  decodeSignedTransaction,
  type modelsv2,
} from 'algosdk';

import { NetworkService } from '@/services/network/NetworkService';
import { simulateGroup } from '@/services/transactions/create/simulateGroup';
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

  const results = outcome.txnResults.flatMap(({ txnResult }) => withInner(txnResult));
  const moves = results.flatMap(movesIn).filter(({ from, to }) => from !== to);
  const sum = (id: number, side: 'from' | 'to') =>
    moves
      .filter((move) => move.id === id && move[side] === userAddress)
      .reduce((total, { units }) => total + units, 0n);
  const reports = (id: number) => moves.some((move) => move.id === id);

  // A contract that makes tokens need not report it, as it must a transfer
  const mayBeMade =
    !reports(outputTokenId) && results.some((one) => calledIn(one) === outputTokenId);
  const least = (BigInt(minimumOutputAmount) * DELIVERED) / 100n;
  if (!mayBeMade && sum(outputTokenId, 'to') < least)
    return 'you would get less than the promised minimum';
  // What is paid in coins stands in the transactions, deposits among them
  const taken = sum(inputTokenId, 'from') - sum(inputTokenId, 'to');
  if (inputTokenId !== 0 && taken > BigInt(amount)) return 'it would take more than you entered';
  const allowances = unsignedTransactions.flatMap((entry) => allowanceIn(entry) ?? []);
  if (!allowances.every(reports))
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

type Result = modelsv2.PendingTransactionResponse;

/** With all that its contracts send. */
const withInner = (result: Result): Result[] => [
  result,
  ...(result.innerTxns ?? []).flatMap(withInner),
];

const calledIn = ({ txn }: Result) => Number(txn.txn.applicationCall?.appIndex);

function movesIn(result: Result): Move[] {
  const { sender, payment, assetTransfer, applicationCall } = result.txn.txn;
  const moves: Move[] = [];
  const add = (id: number, from: unknown, to: unknown, units: bigint) =>
    moves.push({ id, from: String(from), to: String(to), units });
  if (payment) add(0, sender, payment.receiver, payment.amount);
  if (assetTransfer) {
    const { assetIndex, assetSender, receiver, amount } = assetTransfer;
    add(Number(assetIndex), assetSender ?? sender, receiver, amount);
  }
  for (const log of (applicationCall && result.logs) ?? []) {
    if (bytesToHex(log.slice(0, 4)) !== TRANSFER_EVENT) continue;
    const [from, to, units] = transferred.decode(log.slice(4)) as [string, string, bigint];
    add(calledIn(result), from, to, units);
  }
  return moves;
}
