import { base64ToBytes } from 'algosdk';

import type { NetworkId } from '@/services/network/networks';
import { NetworkService } from '@/services/network/NetworkService';
import { finishEarlier, lookUpEarlier, type Submission, submitOnce } from './submitOnce';
import { journal } from './journal';
import type { SendOutcome } from './outcome';
import { firstToExpire } from './submitWithRetries';

/**
 * Identifies a group for the journal. For each purpose and network, an account can have one group whose outcome the
 * user hasn't seen: a swap with a new quote has other bytes, but must not be sent in addition to the first one.
 */
export interface GroupOwner {
  purpose: 'swap' | 'claim';
  address: string;
  networkId: NetworkId;
  /** Also finds the group with this summary if the user was already told that it was sent. */
  summary?: string;
  /** False if it is enough that a node has accepted it. */
  awaitsConfirmation?: boolean;
}

export interface SignedGroup extends GroupOwner, Pick<Submission, 'parties' | 'callbacks'> {
  /** The signed transactions in Base64, in group order. */
  signed: readonly string[];
}

/**
 * Submits a group that is already signed. If the outcome of an earlier group hasn't been seen yet, this one isn't sent,
 * and the outcome is that of the earlier one. Rejects only if nothing was submitted.
 */
export const submitSignedGroup = (group: SignedGroup): Promise<SendOutcome> =>
  submitOnce(submissionOf(group), async () => group.signed.map(base64ToBytes));

/**
 * The outcome of an earlier group that the user hasn't seen yet: "sentEarlier", "refused" or "unknown". Screens call
 * this before they offer a new group. Without an earlier group it is undefined, and no network request is made.
 */
export const lookUpEarlierGroup = (owner: GroupOwner): Promise<SendOutcome | undefined> =>
  lookUpEarlier(submissionOf(owner));

/** The same, but submits the earlier group again if no node knows it. Only call this when the user asks for it. */
export const finishEarlierGroup = (owner: GroupOwner): Promise<SendOutcome | undefined> =>
  finishEarlier(submissionOf(owner));

/**
 * Removes the earlier group from the journal if it has expired, even if it is unknown whether it was confirmed before.
 * Returns 0 then. Otherwise it may still be confirmed, and the result is the number of rounds until it expires.
 */
export async function abandonEarlierGroup(owner: GroupOwner): Promise<number> {
  const { key, summary, network } = submissionOf(owner);
  const entry = await journal.findUnsettled({ key, summary });
  if (!entry) return 0;
  const { lastRound } = await network.getAlgodClient().status().do();
  const remainingRounds = Number(firstToExpire(entry).lastValid - lastRound) + 1;
  if (remainingRounds > 0) return remainingRounds;
  await journal.remove(entry.transactionId);
  return 0;
}

/** The group's `key` in the journal. */
export const groupKey = ({ purpose, address, networkId }: GroupOwner) =>
  [purpose, address, networkId].join(':');

const submissionOf = (owner: GroupOwner): Submission => ({
  ...owner,
  key: groupKey(owner),
  network: NetworkService.getInstance(owner.networkId).pinned(),
});
