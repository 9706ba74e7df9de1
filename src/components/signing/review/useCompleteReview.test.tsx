import { act, renderHook, waitFor } from '@testing-library/react-native';

import { deferred } from '~/tests/support/walletFixture';
import { NetworkService } from '@/services/network/NetworkService';
import * as simulation from '@/services/network/node/contractSimulation';
import * as warnings from '@/services/secure/spendingWarnings';
import { formatWithSymbol } from '@/services/transactions/review/formatWithSymbol';
import type { TokenAmount, TransactionSummaryItem } from '@/services/transactions/review/types';
import { useCompleteReview } from './useCompleteReview';

const callBy = (from: string) => [
  {
    from,
    networkId: 'zun-mainnet',
    calledContract: 7,
    isOwn: true,
    risks: [],
    details: [],
  } as unknown as TransactionSummaryItem,
];

test('a review is only complete once the calls of the account that is now chosen are checked', async () => {
  const simulateCall = jest.spyOn(simulation, 'simulateCall').mockResolvedValue(0n);
  const { result, rerender } = await renderHook(useCompleteReview, {
    initialProps: callBy('alice'),
  });
  await waitFor(() => expect(result.current.isSettled).toBe(true));
  simulateCall.mockReturnValue(new Promise(() => {}));
  await rerender(callBy('bob'));
  expect(result.current.isSettled).toBe(false);
});

const transfer = () => [
  {
    from: 'alice',
    networkId: 'algorand-mainnet',
    isOwn: true,
    risks: [],
    details: [{ label: 'Amount', value: { amount: 1234n, token: { kind: 'asa', id: 7 } } }],
  } as unknown as TransactionSummaryItem,
];

test.each([
  ['waits for a token’s name', 15_000, '12.34 USD'],
  ['no longer changes once it can be signed', 40_000, '1,234 base units of asset 7'],
])('on a slow network, a review %s', async (_, ms, amount) => {
  jest.useFakeTimers();
  const decimals = deferred<number>();
  const getDecimals = jest.spyOn(NetworkService.prototype, 'getDecimals');
  getDecimals.mockReset().mockReturnValue(decimals.promise);
  jest
    .spyOn(NetworkService.prototype, 'getAssetParameters')
    .mockResolvedValue(new Map([[7, { decimals: 2, unitName: 'USD' }]]));
  const { result, rerender } = await renderHook(useCompleteReview, { initialProps: transfer() });
  await act(() => jest.advanceTimersByTimeAsync(ms / 2));
  expect(result.current.isSettled).toBe(false);
  await rerender(transfer()); // reviewed again, with the network's current round
  await act(() => jest.advanceTimersByTimeAsync(ms / 2));
  await act(async () => decimals.resolve(2));
  const { items, labels, isSettled } = result.current;
  expect(isSettled).toBe(true);
  const { value } = items[0]!.details[0]!;
  expect(formatWithSymbol(value as TokenAmount, labels, 'algorand-mainnet')).toBe(amount);
  expect(getDecimals).toHaveBeenCalledTimes(1);
});

test('on a slow network, a review waits for the risks, and invents none', async () => {
  jest.useFakeTimers();
  const [isOutOfReach, balance] = [deferred<boolean>(), deferred<bigint>()];
  jest.spyOn(warnings, 'isOwnButOutOfReach').mockReturnValue(isOutOfReach.promise);
  jest.spyOn(simulation, 'simulateCall').mockReturnValue(balance.promise);
  const initialProps = [{ ...callBy('alice')[0]!, paidAccounts: ['bob'] }];
  const { result } = await renderHook(useCompleteReview, { initialProps });
  await act(() => jest.advanceTimersByTimeAsync(16_000)); // two requests after one another
  expect(result.current.hasAllRisks).toBe(false);
  await act(async () => {
    isOutOfReach.resolve(true);
    balance.resolve(0n);
  });
  expect(result.current.hasAllRisks).toBe(true);
  expect(result.current.items[0]!.risks.map(({ title }) => title)).toEqual([
    'Goes to an account that you can’t spend from',
  ]);
});

test('a risk that was found stays when the transactions are reviewed again on a bad connection', async () => {
  const isOutOfReach = jest.spyOn(warnings, 'isOwnButOutOfReach');
  // Without an answer of the network, the last known signer counts
  isOutOfReach.mockReset().mockResolvedValueOnce(true).mockResolvedValue(false);
  const payment = () => [
    { ...callBy('alice')[0]!, calledContract: undefined, paidAccounts: ['b'] },
  ];
  const { result, rerender } = await renderHook(useCompleteReview, { initialProps: payment() });
  await waitFor(() => expect(result.current.items[0]!.risks).toHaveLength(1));
  await rerender(payment()); // with the network's current round
  await act(async () => {});
  expect(result.current.items[0]!.risks).toHaveLength(1);
});
