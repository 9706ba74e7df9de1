import { base64ToBytes } from 'algosdk';

import type { NetworkId } from '@/services/network/networks';
import { NetworkService } from '@/services/network/NetworkService';
import { finishEarlier, lookUpEarlier, type Submission, submitOnce } from './submitOnce';
import { journal, type RequestIdentity } from './journal';
import { firstToExpire } from './lookUpEntry';
import type { SendOutcome } from './outcome';

/**
 * Identifies a group for the journal. For each purpose and network, an account can have one group whose outcome is
 * unknown: a swap with a new quote has other bytes, but must not be sent in addition to the first one.
 */
export interface GroupOwner extends GroupIdentity {
  purpose: 'swap' | 'claim';
  address: string;
  networkId: NetworkId;
}

export type GroupIdentity = Pick<RequestIdentity, 'content' | 'repeats'> &
  Pick<Submission, 'summary'>;

export interface SignedGroup extends GroupOwner, Pick<Submission, 'parties' | 'callbacks'> {
  /** The signed transactions in Base64, in group order. */
  signed: readonly string[];
}

/**
 * Submits a group that is already signed, unless there is an earlier one whose outcome is unknown or that this one would
 * repeat: the outcome is then that of the earlier one. Rejects only if nothing was submitted.
 */
export const submitSignedGroup = (group: SignedGroup): Promise<SendOutcome> =>
  submitOnce(submissionOf(group), async () => group.signed.map(base64ToBytes));

/**
 * What has become of an earlier group whose outcome was unknown or, with a `content`, of an equal one that the next one
 * would repeat: "sentEarlier", "refused" or "unknown". Without such a group it is undefined, and no network request is
 * made.
 */
export async function lookUpEarlierGroup(owner: GroupOwner): Promise<SendOutcome | undefined> {
  const request = { ...submissionOf(owner), repeatableOnce: undefined };
  if (owner.content !== undefined) return lookUpEarlier(request);
  const entry = await journal.findEarlier(request);
  return entry?.state === 'submitted'
    ? lookUpEarlier({ ...request, content: entry.content })
    : undefined;
}

/**
 * The same, but submits the earlier group again if no node knows it. Only call this when the user asks for it, with the
 * id of the group whose outcome was unknown: it may have been settled since.
 */
export const finishEarlierGroup = async (
  owner: GroupOwner,
  transactionId?: string,
): Promise<SendOutcome | undefined> => finishEarlier(await requestOf(owner, transactionId));

/**
 * Removes the earlier group from the journal if it has expired, even if it is unknown whether it was confirmed before.
 * Returns 0 then. Otherwise it may still be confirmed, and the result is the number of rounds until it expires.
 */
export async function abandonEarlierGroup(
  owner: GroupOwner,
  transactionId?: string,
): Promise<number> {
  const { network, ...request } = await requestOf(owner, transactionId);
  const entry = await journal.findEarlier(request);
  if (!entry) return 0;
  const { lastRound } = await network.getAlgodClient().status().do();
  const remainingRounds = Number(firstToExpire(entry).lastValid - lastRound) + 1;
  if (remainingRounds > 0) return remainingRounds;
  await journal.remove(entry.transactionId);
  return 0;
}

async function requestOf(owner: GroupOwner, transactionId = ''): Promise<Submission> {
  const content = (await journal.findById(transactionId))?.content;
  return { ...submissionOf(owner), content, repeatableOnce: undefined };
}

/** The group's `key` in the journal. */
export const groupKey = ({ purpose, address, networkId }: GroupOwner) =>
  [purpose, address, networkId].join(':');

const submissionOf = (owner: GroupOwner): Submission => ({
  ...owner,
  key: groupKey(owner),
  network: NetworkService.getInstance(owner.networkId).pinned(),
  // What was claimed can't be claimed again, so it is enough that a node has accepted it
  ...(owner.purpose === 'claim' && { awaitsConfirmation: false, repeatableOnce: 'taken' }),
});
