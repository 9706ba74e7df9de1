import { useState } from 'react';

import { type Draft, estimateFee, toRequest } from '@/screens/send/form/draft';
import { useDebouncedQuery } from '@/components/hooks/useDebouncedQuery';
import { useVisibility } from '@/components/hooks/useVisibility';

const TYPING_PAUSE = 400;

/** Base units of the network's coin; nothing until there is something to send. */
export function useFeeEstimate(draft: Omit<Draft, 'fee'>): bigint | undefined {
  const request = toRequest(draft);
  const { isFocused } = useVisibility(); // who comes back from the confirmation sees what it costs by then
  const isReady = draft.nft ? draft.recipient.address : draft.amount;
  // Only a contract's fee depends on the recipient, and none on the amount: it stays while one is typed
  const subject =
    isReady && request
      ? [
          ...[request.networkId, request.assetType, request.contractId],
          request.contractId && request.to,
        ].join(' ')
      : undefined;
  const { note } = draft;
  const { answer } = useDebouncedQuery(
    isFocused && subject ? `${subject} ${note}` : undefined,
    // Larger amounts take more bytes: for the largest, "Max" must leave enough
    () => estimateFee({ ...request!, amount: draft.option?.balance ?? 0n }),
    note ? TYPING_PAUSE : 0,
  );

  // A busy network asks a little more for a longer note: until it has, the last answer stands
  const [last, setLast] = useState<{ subject?: string; fee?: bigint }>({});
  if (answer?.fee !== undefined && (last.subject !== subject || last.fee !== answer.fee))
    setLast({ subject, fee: answer.fee });
  return last.subject === subject ? last.fee : undefined;
}
