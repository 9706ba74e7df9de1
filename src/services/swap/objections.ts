import { OnApplicationComplete, type Transaction } from 'algosdk';

import type { NetworkId } from '@/services/network/networks';
import { networkOfTransaction } from '@/services/transactions/requestNetwork';
import { isOneGroup } from '@/services/transactions/review/batchRisks';
import { type Cost, costsOf } from '@/services/transactions/review/cost';
import { isNft } from '@/services/transactions/review/describeTokenCall';
import { decodeEntry } from '@/services/transactions/review/reviewTransactions';
import { messagingRisk } from '@/services/transactions/review/messagingNotes';
import { writeCoins } from '@/services/transactions/review/writeAmount';
import { type Approval, approvalIn, withoutRepeats } from './approvals';
import type { SwapQuoteRequest } from './types';

/** What a contract may ask for keeping something: at most the price of one more asset in an account. */
const LARGEST_DEPOSIT = 100_000n;
/** All that a group of sixteen and the 256 transactions of its contracts can need. */
const HIGHEST_FEES = 300_000n;
/** Rounds: the thousand that a network allows, and room for a node of ours that is behind. */
const LONGEST_LIFE = 1500n;

export interface WantedSwap extends SwapQuoteRequest {
  networkId: NetworkId;
  /** The one that the network has reached. */
  round: bigint;
}

/**
 * Why a provider's group is not the swap that was asked for. Deposits, allowances and fees, which honest
 * swaps need, are left for the review to show.
 */
export function objectionTo(entries: readonly string[], swap: WantedSwap): string | undefined {
  const members = entries.map(decodeEntry);
  const group = members.flatMap(({ txn }) => txn ?? []);
  if (group.length < entries.length) return 'its transactions cannot be read';
  if (group.some((txn) => networkOfTransaction(txn) !== swap.networkId))
    return 'it is for another network';
  const own = group.filter(({ sender }) => sender.toString() === swap.userAddress);
  // The aggregator's client adds the account's opt-ins to any group
  if (own.every((txn) => txn.applicationCall?.onComplete === OnApplicationComplete.OptInOC))
    return 'it is not for this account';
  if (members.some(({ txn, isSigned }) => !isSigned && !own.includes(txn!)))
    return 'it lacks somebody else’s signature';
  // The fate of one member stands for all, and until it is known the account is offered no other swap
  if (!isOneGroup(group)) return 'its transactions do not belong together';
  if (own.every(({ lastValid }) => lastValid > swap.round + LONGEST_LIFE))
    return 'it could still be sent long from now';
  // All of them are for one network
  const cost = costsOf(own)[0]!;
  if (cost.controller) return 'it would hand your account over';
  if (cost.sent.some((part) => part.takesTheRest))
    return 'it would close your account or one of its assets';
  if (own.some(({ note }) => messagingRisk(note))) return 'it would use your private messages';
  if (!own.every(mayBelongToSwap) || cost.allowed.some(({ what }) => isNft(what)))
    return 'it would do more than swap';
  // One that is withdrawn again leaves no trace in a trial, and its holder may use it in earnest
  const approvals = own.flatMap(approvalIn);
  if (withoutRepeats(approvals).length < approvals.length)
    return 'it would let somebody take tokens of yours for a while';
  if (cost.fee > HIGHEST_FEES) return 'its network fee is far too high';
  if (cost.hidesTokens) return 'it hides how much it sends';
  if (cost.nfts.length > 0) return 'it would also send an NFT of yours';
  const sent = [...coinsSent(own), ...tokensSent(cost)];
  return objectionToOutflow(sent, swap) ?? objectionToLoans(approvals, sent, swap);
}

function mayBelongToSwap({ payment, assetTransfer, applicationCall: call }: Transaction): boolean {
  if (!call) return !!payment || (!!assetTransfer && !assetTransfer.assetSender);
  const { NoOpOC, OptInOC } = OnApplicationComplete;
  return call.appIndex !== 0n && [NoOpOC, OptInOC].includes(call.onComplete);
}

interface Sent {
  /** An id is an asset's or a contract's, never both. */
  id: number;
  amount: bigint;
}

function objectionToOutflow(all: Sent[], swap: WantedSwap): string | undefined {
  const { inputTokenId, amount, networkId } = swap;
  const sent = all.filter((part) => part.amount !== 0n);
  const other = sent.find(({ id }) => id !== inputTokenId);
  if (other) {
    const what = other.id === 0 ? writeCoins(other.amount, networkId) : 'another token';
    return `it would also send ${what}, which you did not enter`;
  }
  if (sent.reduce((sum, part) => sum + part.amount, 0n) > BigInt(amount))
    return 'it would send more than you entered';
  return undefined;
}

/** Whoever may take more than is sold could give it back in a trial, and keep it in earnest. */
function objectionToLoans(
  approvals: Approval[],
  sent: Sent[],
  { inputTokenId, amount }: WantedSwap,
): string | undefined {
  const lent = approvals.filter(({ contractId }) => contractId === inputTokenId);
  const all = [...lent, ...sent].reduce((sum, part) => sum + part.amount, 0n);
  return lent.length > 0 && all > BigInt(amount)
    ? 'it would let somebody take more than you entered'
    : undefined;
}

/** The payments without the deposits, of which each call of a contract may need one. */
function coinsSent(own: Transaction[]): Sent[] {
  let deposits = own.filter((txn) => txn.applicationCall).length;
  return own
    .flatMap(({ payment, sender }) =>
      payment && !payment.receiver.equals(sender) ? [payment.amount] : [],
    )
    .sort((a, b) => Number(b - a))
    .filter((amount) => amount > LARGEST_DEPOSIT || deposits-- <= 0)
    .map((amount) => ({ id: 0, amount }));
}

const tokensSent = ({ sent }: Cost): Sent[] =>
  sent.flatMap(({ token: { id }, amount }) => (id === 0 ? [] : { id, amount }));
