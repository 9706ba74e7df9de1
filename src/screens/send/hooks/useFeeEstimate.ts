import { type Draft, estimateFee, toRequest } from '@/screens/send/form/draft';
import { useAnswer } from '@/components/hooks/useAnswer';

/** Base units of the network's coin; nothing until there is something to send. */
export function useFeeEstimate(draft: Omit<Draft, 'fee'>): bigint | undefined {
  const request = toRequest(draft);
  const isReady = draft.nft ? draft.recipient.address : draft.amount;
  // Only a contract's fee depends on the recipient, and none on the amount: it stays while one is typed
  const question = request && [
    ...[request.networkId, request.assetType, request.contractId],
    request.contractId && request.to,
  ];
  const { answer } = useAnswer(isReady ? question?.join(' ') : undefined, () =>
    estimateFee(request!),
  );
  return answer?.fee;
}
