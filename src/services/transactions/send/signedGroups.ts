import { base64ToBytes } from 'algosdk';

import type { NetworkId } from '@/services/network/networks';
import { NetworkService } from '@/services/network/NetworkService';
import { finishOnly, lookUpOnly, type Submitting, submitOnce } from './submitOnce';
import { journal } from './journal';
import type { SendOutcome } from './outcome';
import { firstToExpire } from './submitting';

/** An account has one unsettled group per purpose and network: a new quote is the same wish in other bytes. */
export interface GroupOwner {
  purpose: 'swap' | 'claim';
  address: string;
  networkId: NetworkId;
  /** False: it is enough that a node has taken it. */
  awaitsConfirmation?: boolean;
}

export interface SignedGroup
  extends GroupOwner, Pick<Submitting, 'summary' | 'parties' | 'callbacks'> {
  /** Base64, in the order of the group, each member signed by whoever had to. */
  signed: readonly string[];
}

/**
 * Submits a group that was signed elsewhere. While an earlier one is unsettled this one is not sent, and
 * the outcome is the earlier one's. Fails only when nothing was submitted.
 */
export const submitSignedGroup = (group: SignedGroup): Promise<SendOutcome> =>
  submitOnce(passageOf(group), async () => group.signed.map(base64ToBytes));

/**
 * To be asked before a group is offered, also after a restart. Nothing, and no request to the network,
 * when all is settled; otherwise what is known of the earlier group: "sentEarlier", "refused" or "unknown".
 */
export const lookUpEarlierGroup = (owner: GroupOwner): Promise<SendOutcome | undefined> =>
  lookUpOnly(passageOf(owner));

/** The same, but a group that may not have arrived is submitted again: only when a person asks for it. */
export const finishEarlierGroup = (owner: GroupOwner): Promise<SendOutcome | undefined> =>
  finishOnly(passageOf(owner));

/**
 * Lets go of the earlier group once it can't be confirmed any more, even if nobody can tell whether it was.
 * Gives how many rounds that takes: until then it may still happen, and is kept.
 */
export async function giveUpEarlierGroup(owner: GroupOwner): Promise<number> {
  const { key, network } = passageOf(owner);
  const entry = await journal.findUnsettled({ key });
  if (!entry) return 0;
  const { lastRound } = await network.getAlgodClient().status().do();
  const left = Number(firstToExpire(entry).lastValid - lastRound) + 1;
  if (left > 0) return left;
  await journal.remove(entry.transactionId);
  return 0;
}

/** What the journal knows such a group by. */
export const groupKey = ({ purpose, address, networkId }: GroupOwner) =>
  [purpose, address, networkId].join(':');

const passageOf = (owner: GroupOwner): Submitting => ({
  ...owner,
  key: groupKey(owner),
  network: NetworkService.getInstance(owner.networkId).pinned(),
});
