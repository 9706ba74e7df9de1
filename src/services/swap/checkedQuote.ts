import {
  base64ToBytes,
  decodeSignedTransaction,
  decodeUnsignedTransaction,
  OnApplicationComplete,
  type Transaction,
} from 'algosdk';

import type { NetworkId } from '@/services/network/networks';
import { networkOfTransaction } from '@/services/transactions/requestNetwork';
import { readTokenCall } from '@/services/transactions/review/tokenCalls';
import { SwapService } from './SwapService';
import { SwapServiceError, type SwapQuote, type SwapQuoteRequest } from './types';

/** What a contract may ask for keeping something: at most the price of one more asset in an account. */
const LARGEST_DEPOSIT = 100_000n;

/** A quote whose transactions may be put before the user: the provider made them, and is not trusted. */
export async function getCheckedQuote(
  networkId: NetworkId,
  request: SwapQuoteRequest,
): Promise<SwapQuote> {
  const quote = await SwapService.getProvider(networkId).getQuote(request);
  const objection = objectionTo(quote.unsignedTransactions, networkId, request);
  if (objection)
    throw new SwapServiceError(
      `This swap was refused for your safety: ${objection}. Nothing was signed.`,
      SwapService.getProviderInfo(networkId).provider,
    );
  return quote;
}

/** Deposits and allowances, which honest swaps need, are left for the review to show. */
function objectionTo(
  entries: readonly string[],
  networkId: NetworkId,
  { userAddress, inputTokenId, amount }: SwapQuoteRequest,
): string | undefined {
  const group = entries.flatMap(decode);
  if (group.length < entries.length) return 'its transactions cannot be read';
  if (group.some((txn) => networkOfTransaction(txn) !== networkId))
    return 'it is for another network';
  const own = group.filter(({ sender }) => sender.toString() === userAddress);
  // The aggregator's client adds the account's opt-ins to any group
  if (own.every((txn) => txn.applicationCall?.onComplete === OnApplicationComplete.OptInOC))
    return 'it is not for this account';
  if (own.some(({ rekeyTo }) => rekeyTo)) return 'it would hand your account over';
  if (own.some((txn) => (txn.payment ?? txn.assetTransfer)?.closeRemainderTo))
    return 'it would close your account or one of its assets';
  const sent =
    inputTokenId === 0 ? coinsSent(own) : own.map((txn) => tokensSent(txn, inputTokenId));
  if (sent.includes(undefined)) return 'it hides how much it sends';
  if (sent.reduce<bigint>((sum, part) => sum + part!, 0n) > BigInt(amount))
    return 'it would send more than you entered';
  return undefined;
}

function decode(entry: string): Transaction[] {
  try {
    const bytes = base64ToBytes(entry);
    try {
      return [decodeUnsignedTransaction(bytes)];
    } catch {
      return [decodeSignedTransaction(bytes).txn];
    }
  } catch {
    return [];
  }
}

/** The payments without the deposits, of which each call of a contract may need one. */
function coinsSent(own: Transaction[]): (bigint | undefined)[] {
  let deposits = own.filter((txn) => txn.applicationCall).length;
  return own
    .flatMap(({ payment, sender }) =>
      payment && !payment.receiver.equals(sender) ? [payment.amount] : [],
    )
    .sort((a, b) => Number(b - a))
    .filter((amount) => amount > LARGEST_DEPOSIT || deposits-- <= 0);
}

/** Nothing when a call of the token can't be read. An id is an asset's or a contract's, never both. */
function tokensSent(
  { assetTransfer, applicationCall }: Transaction,
  id: number,
): bigint | undefined {
  if (assetTransfer?.assetIndex === BigInt(id)) return assetTransfer.amount;
  if (applicationCall?.appIndex !== BigInt(id)) return 0n;
  const call = readTokenCall(id, applicationCall.appArgs);
  if (call && !call.to) return undefined;
  return call?.amount?.amount ?? 0n;
}
