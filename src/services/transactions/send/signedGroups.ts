import { base64ToBytes } from 'algosdk';

import type { NetworkId } from '@/services/network/networks';
import type { SendRequest } from '@/services/transactions/sendRequest';
import { finishTransaction } from './finishTransaction';
import { journal } from './journal/journal';
import { remainingRounds } from './journal/journalEntry';
import { noteStatus } from './journal/noteStatus';
import { networkOf } from './journal/signedTransactions';
import { isOpen } from './journal/transactionStatus';
import { lookUpEntry } from './lookUp/lookUpEntry';
import { readLastRound } from './lookUp/readStatus';
import { findEarlier, isReplaceable } from './prepare/earlier';
import { prepareRequest } from './prepare/prepareRequest';
import { type Submission, submitOnce } from './submitOnce';
import type { SendOutcome } from './tell/outcome';

/**
 * Identifies a group for the journal. For each purpose and network, an account can have one group whose outcome is
 * unknown: a swap with a new quote has other bytes, but must not be sent in addition to the first one.
 */
export interface GroupOwner extends GroupIdentity {
  purpose: 'swap' | 'claim';
  address: string;
  networkId: NetworkId;
}

export type GroupIdentity = Pick<SendRequest, 'content' | 'repeats' | 'summary'>;

export interface SignedGroup extends GroupOwner, Pick<Submission, 'parties' | 'callbacks'> {
  /** The signed transactions in Base64, in group order. */
  signed: readonly string[];
}

/**
 * Submits a group that is already signed, unless an earlier one holds it back. Without a `content`, it is equal to no other.
 * For its outcome see `submitOnce`.
 */
export function submitSignedGroup(group: SignedGroup): Promise<SendOutcome> {
  const { signed, content = signed[0] } = group;
  return submitOnce(submissionOf({ ...group, content }), async () => signed.map(base64ToBytes));
}

/**
 * The earlier group that holds back the next one: one whose outcome is unclear or, with a `content`, an equal one of the
 * last day. Without such a group, no network request is made.
 */
export const findEarlierGroup = async (owner: GroupOwner): Promise<SendOutcome | undefined> =>
  (await prepareRequest(submissionOf(owner))).obstacle;

/**
 * Call this if a node says that the lease of a new group is taken. If the group has got it from an earlier one of this phone,
 * which was refused, that one has arrived after all and has to be finished first. Returns whether this is so.
 */
export async function noteEarlierArrived(owner: GroupOwner): Promise<boolean> {
  const request = submissionOf(owner);
  const earlier = findEarlier(await journal.findAll(), request).find((entry) =>
    isReplaceable(entry, request),
  );
  if (earlier) await noteStatus(earlier, 'pending');
  return !!earlier;
}

/**
 * Stops waiting for a group that can't be confirmed any more, although nobody can say whether it was confirmed before: it
 * no longer holds back others. Returns 0 then, or the number of rounds until this is possible, or the outcome if it is
 * known after all.
 */
export async function giveUpGroup(transactionId: string): Promise<number | SendOutcome> {
  const entry = await journal.findById(transactionId);
  if (!entry) return 0;
  const found = await lookUpEntry(entry);
  if (found && !isOpen(found)) return finishTransaction(transactionId);
  const rounds = remainingRounds(entry, await readLastRound(networkOf(entry)));
  if (rounds) return rounds;
  await journal.update(transactionId, () => ({ isGivenUp: true }));
  return 0;
}

/** The group's `key` in the journal. */
export const groupKey = ({ purpose, address, networkId }: GroupOwner) =>
  [purpose, address, networkId].join(':');

const submissionOf = (owner: GroupOwner): Submission => ({
  ...owner,
  key: groupKey(owner),
  // What was claimed can't be claimed again, so it is enough that a node has accepted it
  awaitsConfirmation: owner.purpose !== 'claim',
});
