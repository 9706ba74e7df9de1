import { useEffect, useState } from 'react';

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
    const { status, round, participation } =
      await NetworkService.getInstance(networkId).getAccountInfo(address);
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

/** Loads the age of an account and its participation in consensus. Remount the component if the address changes. */
export function useOnChainInfo(address: string) {
  const [participations, setParticipations] = useState<Participations>();
  const [createdRound, setCreatedRound] = useState<number | null>();

  const { isVisible } = useVisibility();

  useEffect(() => void readCreatedRound(address).then(setCreatedRound), [address]);

  // Links open above this page and may change the participation, as may the network while the app is away
  useEffect(() => {
    if (!isVisible) return;
    void readNodes(address).then((latest) =>
      setParticipations((previous) => ({ ...previous, ...latest })),
    );
  }, [address, isVisible]);

  const round = participations?.[NetworkId.ZUN_MAINNET]?.round;
  let age = 'Unable to determine';
  if (createdRound === undefined || !participations) age = 'Loading...';
  else if (createdRound !== null && round) age = accountAge(createdRound, round);

  return {
    age,
    /** Undefined until both nodes have responded or failed. */
    participations,
    async reload() {
      if (createdRound === null) void readCreatedRound(address).then(setCreatedRound);
      const latest = await readNodes(address);
      setParticipations((previous) => ({ ...previous, ...latest }));
    },
  };
}
