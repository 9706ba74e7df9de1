import { useMemo } from 'react';

import { useDebouncedQuery } from '@/components/hooks/useDebouncedQuery';
import type { AccountRecord } from '@/services/model/types';
import { chainIdOf } from '@/services/network/genesisHashes';
import { NetworkService } from '@/services/network/NetworkService';
import { AVAILABLE_NETWORKS, type NetworkId } from '@/services/network/networks';
import { accountTypeWith, findSigner } from '@/services/secure/signers';
import { RISK_TIMEOUT_MS } from '@/services/transactions/review/calledTokens';
import { claimedGain, guaranteedGain } from '@/services/transactions/review/gain';
import { type Review, reviewTransactions } from '@/services/transactions/review/reviewTransactions';
import { useAccounts } from '@/stores/walletStore';
import { withTimeLimit } from '@/utils/async/withTimeLimit';
import type { UniversalTransactionSigningRouteParams } from '@/navigation/routes';

/** Reviews the costs and risks of a batch, and finds out whether the account can sign it. */
export function useBatchReview(params: UniversalTransactionSigningRouteParams) {
  const { transactions, doNotSign, guardedBalance, account } = params;
  const address = account?.address;
  const accounts = useAccounts();
  const networkId = AVAILABLE_NETWORKS.find((id) =>
    params.chainId ? chainIdOf(id) === params.chainId : id === params.networkId,
  );
  const isGuarded = guardedBalance !== undefined;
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
    queryNetworks(account!, networkIds),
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
    gain: gainOf(review, params),
    cannotSignReason: data?.cannotSignReason,
    accountType: data?.accountType ?? account?.type,
    isChecking: !!address && !data,
  };
}

/** Only of groups that the wallet has built: anybody else could promise worthless tokens with a good name. */
function gainOf(
  review: Review,
  { guardedBalance, isClaim }: UniversalTransactionSigningRouteParams,
) {
  if (isClaim) return claimedGain(review.items);
  if (!guardedBalance) return undefined;
  const { tokenId, amount } = guardedBalance;
  return guaranteedGain(review, { tokenId, amount: BigInt(amount) });
}

/**
 * Loads the current round of each network, and whether the account can sign there. A network that doesn't
 * respond in time is skipped, because signing needs it as well and will report the failure.
 */
async function queryNetworks(account: AccountRecord, networkIds: NetworkId[]) {
  const rounds: Partial<Record<NetworkId, bigint>> = {};
  const signers = await Promise.all(
    networkIds.map(async (id) => {
      const params = NetworkService.getInstance(id).getSuggestedParams();
      const [signer, suggested] = await Promise.all([
        withTimeLimit(findSigner(account.address, id), RISK_TIMEOUT_MS),
        withTimeLimit(params, RISK_TIMEOUT_MS).catch(() => undefined),
      ]);
      if (suggested) rounds[id] = BigInt(suggested.firstValid);
      return signer;
    }),
  );
  const known = signers.filter((signer) => signer !== undefined);
  return {
    rounds,
    cannotSignReason: known.find(({ cannotSignReason }) => cannotSignReason)?.cannotSignReason,
    accountType: known[0] && accountTypeWith(known[0], account),
  };
}
