import { act, renderHook, waitFor } from '@testing-library/react-native';

import { balanceOf } from '~/tests/support/walletFixture';
import { showDialog } from '@/platform/dialogs/dialogs';
import type { AccountRecord } from '@/services/model/types';
import { getCheckedQuote } from '@/services/swap/checkedQuote';
import { prepareSwap } from '@/services/swap/preparedSwap';
import { SwapServiceError } from '@/services/swap/types';
import { RequestFailure } from '@/utils/errors/RequestFailure';
import type { useSwapBalance } from '@/screens/swap/tokens/useSwapBalance';
import { useSwap } from './useSwap';

const mockReview = jest.fn();
const mockReset = jest.fn();
const mockForm = {
  account: { id: 'a', address: 'A' } as AccountRecord,
  networkId: 'zun-mainnet',
  text: '1',
  input: { id: 0, symbol: 'ZUN', decimals: 6 },
  output: { id: 7, symbol: 'T', decimals: 6 },
};
jest.mock('@react-navigation/native', () => ({
  ...jest.requireActual('@react-navigation/native'),
  useNavigation: () => ({ reset: mockReset }),
}));
jest.mock('@/components/signing/group/useGroupSubmission', () => ({
  useGroupSubmission: () => ({
    canSubmit: true,
    confirmRepetition: async (identity: object) => identity,
    review: mockReview,
  }),
}));
jest.mock('@/platform/dialogs/dialogs', () => ({ showDialog: jest.fn() }));
let mockBalance: Partial<ReturnType<typeof useSwapBalance>> = {};
jest.mock('@/screens/swap/tokens/useSwapBalance', () => ({ useSwapBalance: () => mockBalance }));
jest.mock('@/services/swap/checkedQuote', () => ({ getCheckedQuote: jest.fn() }));
jest.mock('@/services/swap/preparedSwap', () => ({ prepareSwap: jest.fn() }));
jest.mock('./useSwapForm', () => ({ useSwapForm: () => mockForm }));

const waitOptions = { timeout: 30_000 };
const noConnection = new RequestFailure('noConnection');
const unreachable = 'The network cannot be reached. Check your connection and try again.';

async function withQuote(quote = {}) {
  jest
    .mocked(getCheckedQuote)
    .mockResolvedValueOnce({ minimumOutputAmount: '1', ...quote } as never);
  jest.mocked(getCheckedQuote).mockRejectedValue(noConnection);
  const { result } = await renderHook(() => useSwap({}, mockForm.account));
  await waitFor(() => expect(result.current.canReview).toBe(true), waitOptions);
  return result;
}

beforeEach(() => {
  jest.clearAllMocks();
  mockBalance = {};
});

test('a network failure before the review or after signing is reported once, and the quote stays', async () => {
  const result = await withQuote();
  jest.mocked(prepareSwap).mockRejectedValueOnce(noConnection);
  await act(() => result.current.review());
  expect(jest.mocked(showDialog).mock.calls).toEqual([['Swap Failed', unreachable]]);
  expect(result.current.canReview).toBe(true);

  const checked = jest.fn().mockRejectedValueOnce(noConnection);
  jest.mocked(prepareSwap).mockResolvedValueOnce({
    transactions: [],
    guardedBalance: { tokenId: 7, amount: '0' },
    check: checked,
  });
  await act(() => result.current.review());
  const { check } = mockReview.mock.lastCall[0];
  await act(() => expect(check()).rejects.toBe(noConnection));
  expect(result.current.canReview).toBe(true);
});

test('after a quote was rejected, a new one is requested', async () => {
  const result = await withQuote();
  jest.mocked(prepareSwap).mockRejectedValueOnce(new SwapServiceError('It has expired.'));
  await act(() => result.current.review());
  await waitFor(() => expect(result.current.error).toBe(unreachable), waitOptions);
});

test.each([
  [3, 'High price impact: you may lose 3.00% of the value'],
  [2.99, undefined],
  [undefined, undefined],
])(
  'a price impact of %s %% is repeated where the swap is signed: %s',
  async (priceImpact, text) => {
    const result = await withQuote({ priceImpact });
    jest.mocked(prepareSwap).mockResolvedValueOnce({} as never);
    await act(() => result.current.review());
    expect(mockReview.mock.lastCall[0].warning).toBe(text);
  },
);

const paid = { assetId: 0, assetName: 'ZUN' };
const begun = { assetId: 7, assetName: 'Tee' };

test.each([
  ['the asset that the swap was begun from', begun, begun],
  ['the paid token, if the swap was not begun from an asset of this network', undefined, paid],
  ['the paid token, if that asset was not swapped', { assetId: 8, assetName: 'UNIT' }, paid],
])('after a swap, the page shows %s', async (_, begunFrom, asset) => {
  Object.assign(mockForm, { begunFrom });
  const result = await withQuote();
  jest.mocked(prepareSwap).mockResolvedValueOnce({} as never);
  await act(() => result.current.review());
  mockReview.mock.lastCall[0].onSent('ID');
  const params = { accountId: 'a', networkId: 'zun-mainnet' };
  expect(mockReset.mock.lastCall[0].routes[1]).toEqual({
    name: 'AssetDetail',
    params: { ...params, ...asset },
  });
});

test('more than the account has can’t be swapped, unless the balance is old', async () => {
  mockBalance = { balance: balanceOf('A', 999_999n), isStale: true };
  const { result, rerender } = await renderHook(() => useSwap({}, mockForm.account));
  jest.mocked(getCheckedQuote).mockResolvedValue({ minimumOutputAmount: '1' } as never);
  await waitFor(() => expect(result.current.canReview).toBe(true), waitOptions);
  mockBalance = { ...mockBalance, isStale: false };
  await rerender({});
  expect(result.current).toMatchObject({ isTooMuch: true, canReview: false });
  mockBalance = { ...mockBalance, balance: balanceOf('A', 1_000_000n) };
  await rerender({});
  expect(result.current).toMatchObject({ isTooMuch: false, canReview: true });
});

test('an account that has to keep all its coins is told so', async () => {
  mockBalance = { balance: balanceOf('A', 150_000n) };
  const { result, rerender } = await renderHook(() => useSwap({}, mockForm.account));
  expect(result.current.hasNothingToSpare).toBe(true);
  mockBalance = { balance: balanceOf('A', 900_000n) };
  await rerender({});
  expect(result.current.hasNothingToSpare).toBe(false);
});
