import { useEffect, useEffectEvent, useState } from 'react';

import { useOneAtATime } from '@/components/hooks/useOneAtATime';
import { useTicks } from '@/components/hooks/useTicks';
import { useVisibility } from '@/components/hooks/useVisibility';
import { LodanApiService } from '@/services/network/api/lodan';
import { AVAILABLE_NETWORKS, NetworkId } from '@/services/network/networks';
import { NetworkService } from '@/services/network/NetworkService';
import { toError } from '@/utils/errors/errorCauses';
import { accountAge, type Participation } from './rounds';

export type Participations = Partial<Record<NetworkId, Participation>>;

/** Contains the network only if its node has responded. */
async function readNode(address: string, networkId: NetworkId): Promise<Participations> {
  try {
    const network = NetworkService.getInstance(networkId);
    const info = await network.getAccountInfo(address, { holdings: false });
    const { status, round, participation } = info;
    const record: Participation = {
      isOnline: status === 'Online',
      round: Number(round),
      voteLastValid: participation && Number(participation.voteLastValid),
      readAt: Date.now(),
    };
    return { [networkId]: record };
  } catch (error) {
    const isUnknown = toError(error).message.includes('account does not exist');
    return isUnknown ? { [networkId]: { isOnline: false, readAt: Date.now() } } : {};
  }
}

const readNodes = async (address: string): Promise<Participations> =>
  Object.assign({}, ...(await Promise.all(AVAILABLE_NETWORKS.map((id) => readNode(address, id)))));

const readCreatedRound = (address: string) =>
  LodanApiService.getInstance()
    .getAccountInfo(address)
    .then((answer) => answer.account?.created_round ?? null)
    .catch(() => null);

/** What a network said earlier stays if it doesn't answer now, but may no longer be true. */
function update(previous: Participations, latest: Participations): Participations {
  const isOutdated = true;
  const earlier = Object.entries(previous).map(([id, record]) => [id, { ...record, isOutdated }]);
  return { ...Object.fromEntries(earlier), ...latest };
}

/**
 * The age of an account and its participation in consensus, updated while the screen is visible: a link above it may have
 * changed the participation, and the network may end it. Remount the component if the address changes.
 */
export function useOnChainInfo(address: string) {
  const [participations, setParticipations] = useState<Participations>();
  const [createdRound, setCreatedRound] = useState<number | null>();
  const { isVisible } = useVisibility();
  const ticks = useTicks();
  const { run } = useOneAtATime();

  async function reload(): Promise<void> {
    if (typeof createdRound !== 'number') void readCreatedRound(address).then(setCreatedRound);
    const latest = await readNodes(address);
    setParticipations((previous = {}) => update(previous, latest));
  }
  const reloadOnce = useEffectEvent(() => run(reload));

  useEffect(() => {
    if (isVisible) void reloadOnce();
  }, [isVisible, ticks]);

  const round = participations?.[NetworkId.ZUN_MAINNET]?.round;
  let age = 'Unable to determine';
  if (createdRound === undefined || !participations) age = 'Loading...';
  else if (createdRound !== null && round) age = accountAge(createdRound, round);

  return {
    age,
    /** Undefined until both nodes have responded or failed. */
    participations,
    reload,
  };
}
