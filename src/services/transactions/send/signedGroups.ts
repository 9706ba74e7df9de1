import { base64ToBytes } from 'algosdk';

import type { NetworkId } from '@/services/network/networks';
import { NetworkService } from '@/services/network/NetworkService';
import { finishOnly, type Passage, passOnce } from './door';
import type { SendOutcome } from './outcome';

/** An account has one unsettled group per purpose and network: a new quote is the same wish in other bytes. */
export interface GroupOwner {
  purpose: 'swap' | 'claim';
  address: string;
  networkId: NetworkId;
  /** False: it is enough that a node has taken it. */
  awaitsConfirmation?: boolean;
}

export interface SignedGroup extends GroupOwner, Pick<Passage, 'summary' | 'parties'> {
  /** Base64, in the order of the group, each member signed by whoever had to. */
  signed: readonly string[];
}

/**
 * Submits a group that was signed elsewhere. While an earlier one is unsettled this one is not sent, and
 * the outcome is the earlier one's. Fails only when nothing was submitted.
 */
export const submitSignedGroup = (group: SignedGroup): Promise<SendOutcome> =>
  passOnce(passageOf(group), async () => group.signed.map(base64ToBytes));

/**
 * To be asked before a group is offered, also after a restart. Nothing, and no request to the network,
 * when all is settled; otherwise the earlier group is finished: "sentEarlier", "refused" or "unknown".
 */
export const finishEarlierGroup = (owner: GroupOwner): Promise<SendOutcome | undefined> =>
  finishOnly(passageOf(owner));

const passageOf = ({ purpose, networkId, ...group }: GroupOwner): Passage => ({
  ...group,
  key: [purpose, group.address, networkId].join(':'),
  network: NetworkService.getInstance(networkId).pinned(),
});
