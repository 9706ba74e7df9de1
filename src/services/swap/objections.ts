import { OnApplicationComplete, type Transaction } from 'algosdk';

import type { NetworkId } from '@/services/network/networks';
import { networkOfTransaction } from '@/services/transactions/requestNetwork';
import { type Cost, costsOf } from '@/services/transactions/review/cost';
import { isNft } from '@/services/transactions/review/describeTokenCall';
import { decodeEntry } from '@/services/transactions/review/reviewTransactions';
import { tokenCallOf } from '@/services/transactions/review/tokenCalls';
import { messagingRisk } from '@/services/transactions/review/messagingNotes';
import { formatCoinsWithSymbol } from '@/services/network/formatCoinsWithSymbol';
import type { SwapQuoteRequest } from './types';

/** In total, for payments of minimum balances to contracts. Opting in to two assets costs as much. */
const MAX_DEPOSITS = 200_000n;
/** Enough for a group of 16 transactions and the 256 inner transactions that it can have. */
const MAX_FEES = 300_000n;

export interface RequestedSwap extends SwapQuoteRequest {
  networkId: NetworkId;
}

/**
 * Checks the account's own transactions in a provider's group, and returns the reason if they do more than the
 * requested swap. Deposits, allowances and fees up to a limit are allowed, as swaps need them. The review shows them.
 */
export function findObjection(entries: readonly string[], swap: RequestedSwap): string | undefined {
  const members = entries.map(decodeEntry);
  const group = members.flatMap(({ txn }) => txn ?? []);
  if (group.length < entries.length) return 'its transactions cannot be read';
  if (group.some((txn) => networkOfTransaction(txn) !== swap.networkId))
    return 'it is for another network';
  const own = group.filter(({ sender }) => sender.toString() === swap.userAddress);
  const [cost] = costsOf(own);
  if (!cost) return 'it is not for this account';
  if (members.some(({ txn, isSigned }) => !isSigned && !own.includes(txn!)))
    return 'it lacks somebody else’s signature';
  if (own.some(({ note }) => messagingRisk(note))) return 'it would use your private messages';
  return findCostObjection(cost, swap) ?? (own.every(mayBelongToSwap) ? undefined : DOES_MORE);
}

const DOES_MORE = 'it would do more than swap';

function findCostObjection(cost: Cost, swap: RequestedSwap): string | undefined {
  const { inputTokenId, networkId } = swap;
  if (cost.controllers.length > 0) return 'it would hand your account over';
  if (cost.sent.some((part) => part.includesRemainder))
    return 'it would close your account or one of its assets';
  if (cost.hidesTokens) return 'it hides how much it sends';
  if (cost.nfts.length > 0 || cost.allowed.some(({ what }) => isNft(what))) return DOES_MORE;
  if (cost.fee > MAX_FEES) return 'its network fee is far too high';
  for (const { token, amount } of cost.sent) {
    const allowed = token.id === 0 ? MAX_DEPOSITS : 0n;
    if (amount <= allowed) continue;
    if (token.id !== inputTokenId) {
      const what = token.id === 0 ? formatCoinsWithSymbol(amount, networkId) : 'another token';
      return `it would also send ${what}, which you did not enter`;
    }
    if (amount > BigInt(swap.amount) + allowed) return 'it would send more than you entered';
  }
  return undefined;
}

/**
 * Transfers from another account by an allowance are refused: the provider could pay the user with the user's own
 * claims.
 */
function mayBelongToSwap(transaction: Transaction): boolean {
  const { sender, payment, assetTransfer, applicationCall: call } = transaction;
  if (!call) return !!payment || (!!assetTransfer && !assetTransfer.assetSender);
  const tokenCall = tokenCallOf(transaction);
  const owner = tokenCall?.does === 'transfer' ? tokenCall.owner : undefined;
  if (owner && owner !== sender.toString()) return false;
  const { NoOpOC, OptInOC } = OnApplicationComplete;
  return call.appIndex !== 0n && [NoOpOC, OptInOC].includes(call.onComplete);
}
