import { useState } from 'react';

import { type Draft, estimateFee, toRequest } from '@/screens/send/form/draft';
import { useDebouncedQuery } from '@/components/hooks/useDebouncedQuery';
import { useVisibility } from '@/components/hooks/useVisibility';

const NOTE_DEBOUNCE_MS = 400;

/** The fee in base units of the network's coin. Undefined until an amount, or an NFT and its recipient, is entered. */
export function useFeeEstimate(draft: Omit<Draft, 'fee'>): bigint | undefined {
  const request = toRequest(draft);
  const { isFocused } = useVisibility(); // the fee is estimated again after a return from the confirmation
  const isReady = draft.nft ? draft.recipient.address : draft.amount;
  // While this key stays the same, the last fee remains visible. Only contract calls cost more for some recipients
  const feeKey =
    isReady && request
      ? [
          request.networkId,
          request.assetType,
          request.contractId,
          request.contractId && request.to,
        ].join(' ')
      : undefined;
  const { note } = draft;
  const { data } = useDebouncedQuery(
    isFocused && feeKey ? `${feeKey} ${note}` : undefined,
    // Estimated for the whole balance: larger amounts take more bytes, and "Max" must leave enough for its fee
    () => estimateFee({ ...request!, amount: draft.option?.balance ?? 0n }),
    note ? NOTE_DEBOUNCE_MS : 0,
  );

  // A longer note can cost more when the network is congested. Until the new estimate arrives, the last one stays
  const [last, setLast] = useState<{ feeKey?: string; fee?: bigint }>({});
  if (data?.fee !== undefined && (last.feeKey !== feeKey || last.fee !== data.fee))
    setLast({ feeKey, fee: data.fee });
  return last.feeKey === feeKey ? last.fee : undefined;
}
