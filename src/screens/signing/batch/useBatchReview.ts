import { useMemo } from 'react';

import { useDebouncedQuery } from '@/components/hooks/useDebouncedQuery';
import { chainIdOf } from '@/services/network/genesisHashes';
import { NetworkService } from '@/services/network/NetworkService';
import { AVAILABLE_NETWORKS, type NetworkId } from '@/services/network/networks';
import { findSigner } from '@/services/secure/signers';
import { reviewTransactions } from '@/services/transactions/review/reviewTransactions';
import { useAccounts } from '@/stores/walletStore';
import { withTimeLimit } from '@/utils/async/withTimeLimit';
import type { UniversalTransactionSigningRouteParams } from '@/navigation/routes';

const TIMEOUT_MS = 5_000;

/** Reviews the costs and risks of a batch, and finds out whether the account can sign it. */
export function useBatchReview(params: UniversalTransactionSigningRouteParams) {
  const { transactions, doNotSign, isGuarded, account } = params;
  const address = account?.address;
  const accounts = useAccounts();
  const networkId = AVAILABLE_NETWORKS.find((id) =>
    params.chainId ? chainIdOf(id) === params.chainId : id === params.networkId,
  );
  const options = useMemo(
    () => ({ accounts, doNotSign, networkId, isGuarded, isComplete: true }),
    [accounts, doNotSign, networkId, isGuarded],
  );
  const reviewWithoutRounds = useMemo(
    () => reviewTransactions(transactions, address, options),
    [transactions, address, options],
  );
  const networkIds = [
    ...new Set(reviewWithoutRounds.items.flatMap((item) => (item.isOwn && item.networkId) || [])),
  ];
  const { data } = useDebouncedQuery(address && `${address} ${networkIds}`, () =>
    queryNetworks(address!, networkIds),
  );
  const rounds = data?.rounds;
  const review = useMemo(
    () =>
      rounds
        ? reviewTransactions(transactions, address, { ...options, rounds })
        : reviewWithoutRounds,
    [reviewWithoutRounds, transactions, address, options, rounds],
  );
  return {
    ...review,
    cannotSignReason: data?.cannotSignReason,
    isChecking: !!address && !data,
  };
}

/**
 * Loads the current round of each network, and the reason if the account can't sign there. A network that doesn't
 * respond in time is skipped, because signing needs it as well and will report the failure.
 */
async function queryNetworks(address: string, networkIds: NetworkId[]) {
  const rounds: Partial<Record<NetworkId, bigint>> = {};
  const reasons = await Promise.all(
    networkIds.map(async (id) => {
      const params = NetworkService.getInstance(id).getSuggestedParams();
      const [signer, suggested] = await Promise.all([
        withTimeLimit(findSigner(address, id), TIMEOUT_MS),
        withTimeLimit(params, TIMEOUT_MS).catch(() => undefined),
      ]);
      if (suggested) rounds[id] = BigInt(suggested.firstValid);
      return signer?.cannotSignReason;
    }),
  );
  return { rounds, cannotSignReason: reasons.find(Boolean) };
}
