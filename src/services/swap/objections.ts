import { OnApplicationComplete, type Transaction } from 'algosdk';

import type { NetworkId } from '@/services/network/networks';
import { networkOfTransaction } from '@/services/transactions/requestNetwork';
import { type Cost, costsOf } from '@/services/transactions/review/cost';
import { isNft } from '@/services/transactions/review/describeTokenCall';
import { decodeEntry } from '@/services/transactions/review/reviewTransactions';
import { tokenCallOf } from '@/services/transactions/review/tokenCalls';
import { messagingRisk } from '@/services/transactions/review/messagingNotes';
import { formatCoinsWithSymbol } from '@/services/transactions/review/formatWithSymbol';
import type { SwapQuoteRequest } from './types';

/** What contracts may ask for keeping something of the account's, all together: two more assets cost as much. */
const HIGHEST_DEPOSITS = 200_000n;
/** All that a group of sixteen and the 256 transactions of its contracts can need. */
const HIGHEST_FEES = 300_000n;

export interface WantedSwap extends SwapQuoteRequest {
  networkId: NetworkId;
}

/**
 * Why a provider's group is not the swap that was asked for, by what the account itself would send. Deposits,
 * allowances and fees, which honest swaps need, are left for the review to show.
 */
export function objectionTo(entries: readonly string[], swap: WantedSwap): string | undefined {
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
  return objectionToCost(cost, swap) ?? (own.every(mayBelongToSwap) ? undefined : DOES_MORE);
}

const DOES_MORE = 'it would do more than swap';

function objectionToCost(cost: Cost, swap: WantedSwap): string | undefined {
  const { inputTokenId, networkId } = swap;
  if (cost.controller) return 'it would hand your account over';
  if (cost.sent.some((part) => part.includesRemainder))
    return 'it would close your account or one of its assets';
  if (cost.hidesTokens) return 'it hides how much it sends';
  if (cost.nfts.length > 0 || cost.allowed.some(({ what }) => isNft(what))) return DOES_MORE;
  if (cost.fee > HIGHEST_FEES) return 'its network fee is far too high';
  for (const { token, amount } of cost.sent) {
    const free = token.id === 0 ? HIGHEST_DEPOSITS : 0n;
    if (amount <= free) continue;
    if (token.id !== inputTokenId) {
      const what = token.id === 0 ? formatCoinsWithSymbol(amount, networkId) : 'another token';
      return `it would also send ${what}, which you did not enter`;
    }
    if (amount > BigInt(swap.amount) + free) return 'it would send more than you entered';
  }
  return undefined;
}

/** What the account may take from others is its own money: a provider could pay it with that. */
function mayBelongToSwap(transaction: Transaction): boolean {
  const { sender, payment, assetTransfer, applicationCall: call } = transaction;
  if (!call) return !!payment || (!!assetTransfer && !assetTransfer.assetSender);
  const moved = tokenCallOf(transaction);
  const owner = moved?.does === 'transfer' ? moved.owner : undefined;
  if (owner && owner !== sender.toString()) return false;
  const { NoOpOC, OptInOC } = OnApplicationComplete;
  return call.appIndex !== 0n && [NoOpOC, OptInOC].includes(call.onComplete);
}
