import { useState } from 'react';

import { useDebouncedQuery } from '@/components/hooks/useDebouncedQuery';
import { getNetworkConfig, type NetworkId } from '@/services/network/networks';
import { estimateRequestCost } from '@/services/transactions/requests';
import type { SigningRequest } from '@/services/transactions/types';
import { formatNativeBalance } from '@/utils/numbers/formatting';
import { writeFee } from './requests';

const MINIMUM = 1000n;

export type LinkFee = ReturnType<typeof useLinkFee>;

/** The fee that a link names or, without one, what the network asks for. More than is shown is never paid. */
export function useLinkFee(
  { networkId, fee }: { networkId: NetworkId; fee?: number },
  request: SigningRequest | undefined,
) {
  const [risen, setRisen] = useState<bigint>();
  const { data } = useDebouncedQuery(
    request && !fee ? `${request.account.address} ${networkId}` : undefined,
    async () => ({ cost: await estimateRequestCost(request!).catch(() => MINIMUM) }),
  );
  const { nativeToken: token } = getNetworkConfig(networkId);
  const cost = fee ? BigInt(fee) : (risen ?? data?.cost ?? MINIMUM);
  const isMinimum = !fee && cost <= MINIMUM;
  return {
    cost,
    networkId,
    /** No link has named it, and no busy network has raised it. */
    isMinimum,
    text: isMinimum
      ? `~${formatNativeBalance(MINIMUM)} ${token} (minimum)`
      : `${writeFee(cost, token)}${fee ? '' : ' (busy network)'}`,
    showRisen: setRisen,
  };
}
