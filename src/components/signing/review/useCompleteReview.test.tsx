import { renderHook, waitFor } from '@testing-library/react-native';

import * as simulation from '@/services/network/node/contractSimulation';
import * as labels from '@/services/transactions/review/tokenLabels';
import type { TransactionSummaryItem } from '@/services/transactions/review/types';
import { useCompleteReview } from './useCompleteReview';

const callBy = (from: string) => [
  {
    ...{ from, networkId: 'zun-mainnet', calledContract: 7, isOwn: true, risks: [], details: [] },
  } as unknown as TransactionSummaryItem,
];

test('a review is only complete once the calls of the account that is now chosen are checked', async () => {
  jest.spyOn(labels, 'readTokenLabels').mockResolvedValue(new Map());
  const simulateCall = jest.spyOn(simulation, 'simulateCall').mockResolvedValue(0n);
  const { result, rerender } = await renderHook(useCompleteReview, {
    initialProps: callBy('alice'),
  });
  await waitFor(() => expect(result.current.isSettled).toBe(true));
  simulateCall.mockReturnValue(new Promise(() => {}));
  await rerender(callBy('bob'));
  expect(result.current.isSettled).toBe(false);
});
