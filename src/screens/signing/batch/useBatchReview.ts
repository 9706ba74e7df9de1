import { useMemo } from 'react';

import { useDebouncedQuery } from '@/components/hooks/useDebouncedQuery';
import { chainIdOf } from '@/services/network/genesisHashes';
import { NetworkService } from '@/services/network/NetworkService';
import { AVAILABLE_NETWORKS, type NetworkId } from '@/services/network/networks';
import { findSigner } from '@/services/secure/signers';
import { reviewTransactions } from '@/services/transactions/review/reviewTransactions';
import { withTimeLimit } from '@/utils/async/withTimeLimit';
import type { UniversalTransactionSigningRouteParams } from '@/navigation/routes';

const PATIENCE = 5_000;

/** What a batch does and risks, and whether anybody here can sign it. */
export function useBatchReview(params: UniversalTransactionSigningRouteParams) {
  const { transactions, doNotSign, account } = params;
  const address = account?.address;
  const networkId = AVAILABLE_NETWORKS.find((id) =>
    params.chainId ? chainIdOf(id) === params.chainId : id === params.networkId,
  );
  const first = useMemo(
    () => reviewTransactions(transactions, address, { doNotSign, networkId, isWhole: true }),
    [transactions, address, doNotSign, networkId],
  );
  const networkIds = [
    ...new Set(first.items.flatMap((item) => (item.isOwn && item.networkId) || [])),
  ];
  const { data } = useDebouncedQuery(address && `${address} ${networkIds}`, () =>
    askNetworks(address!, networkIds),
  );
  const rounds = data?.rounds;
  const review = useMemo(
    () =>
      rounds
        ? reviewTransactions(transactions, address, { doNotSign, networkId, isWhole: true, rounds })
        : first,
    [first, transactions, address, doNotSign, networkId, rounds],
  );
  return { ...review, refusal: data?.refusal, isChecking: !!address && !data };
}

/** A network that doesn't answer is not waited for: the signature will need it, and fail in its own words. */
async function askNetworks(address: string, networkIds: NetworkId[]) {
  const rounds: Partial<Record<NetworkId, bigint>> = {};
  const refusals = await Promise.all(
    networkIds.map(async (id) => {
      const params = NetworkService.getInstance(id).getSuggestedParams();
      const [signer, suggested] = await Promise.all([
        withTimeLimit(findSigner(address, id), PATIENCE),
        withTimeLimit(params, PATIENCE).catch(() => undefined),
      ]);
      if (suggested) rounds[id] = BigInt(suggested.firstValid);
      return signer?.cannotSignReason;
    }),
  );
  return { rounds, refusal: refusals.find(Boolean) };
}
