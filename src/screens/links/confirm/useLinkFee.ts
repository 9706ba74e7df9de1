import { useState } from 'react';

import { useDebouncedQuery } from '@/components/hooks/useDebouncedQuery';
import { formatCoinsWithSymbol } from '@/services/network/formatCoinsWithSymbol';
import { MIN_FEE, type NetworkId } from '@/services/network/networks';
import { estimateRequestCost } from '@/services/transactions/requests';
import type { SigningRequest } from '@/services/transactions/types';
import { formatNativeBalance } from '@/utils/numbers/formatting';

export type LinkFee = ReturnType<typeof useLinkFee>;

/** The fee that a link specifies or, without one, an estimate. It is also the maximum that can be paid. */
export function useLinkFee(
  { networkId, fee }: { networkId: NetworkId; fee?: number },
  request: SigningRequest | undefined,
) {
  const [higherCost, setHigherCost] = useState<bigint>();
  const { data } = useDebouncedQuery(
    request && !fee ? `${request.account.address} ${networkId}` : undefined,
    async () => ({ cost: await estimateRequestCost(request!).catch(() => MIN_FEE) }),
  );
  const cost = fee ? BigInt(fee) : (higherCost ?? data?.cost ?? MIN_FEE);
  const isMinimum = !fee && cost <= MIN_FEE;
  return {
    cost,
    networkId,
    /** The link specifies no fee, and the network is not congested. */
    isMinimum,
    text: isMinimum
      ? `~${formatCoinsWithSymbol(MIN_FEE, networkId, formatNativeBalance)} (minimum)`
      : `${formatCoinsWithSymbol(cost, networkId)}${fee ? '' : ' (busy network)'}`,
    setHigherCost,
  };
}
