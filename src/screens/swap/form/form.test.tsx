import { act, renderHook, waitFor } from '@testing-library/react-native';

import type { AccountRecord, WalletRecord } from '@/services/model/types';
import { NetworkService } from '@/services/network/NetworkService';
import type { NetworkId } from '@/services/network/networks';
import { getCheckedQuote } from '@/services/swap/checkedQuote';
import { SnowballApiError } from '@/services/swap/SnowballApiService';
import { SwapService } from '@/services/swap/SwapService';
import type { SwapQuote, SwapQuoteRequest } from '@/services/swap/types';
import { useWalletStore } from '@/stores/walletStore';
import { RequestFailure } from '@/utils/errors/RequestFailure';
import { useQuote } from './useQuote';
import { useSwapForm } from './useSwapForm';

jest.mock('@/services/swap/checkedQuote', () => ({ getCheckedQuote: jest.fn() }));
jest.mock('@/services/swap/slippage', () => ({
  DEFAULT_SLIPPAGE: 1,
  getStoredSlippage: async () => 2,
}));

const [ZUN, ALGORAND] = ['zun-mainnet', 'algorand-mainnet'] as const;
const waitOptions = { timeout: 30_000 };
const [account, other] = ['A', 'B'].map((name) => ({ id: name, address: name })) as [
  AccountRecord,
  AccountRecord,
];

describe('a quote', () => {
  type Props = SwapQuoteRequest & { networkId: NetworkId };
  const first: Props = {
    networkId: ZUN,
    inputTokenId: 0,
    outputTokenId: 7,
    amount: '1',
    userAddress: 'A',
    slippageTolerance: 1,
  };
  let requests: ((quote: SwapQuote) => void)[];
  const waitForRequests = (count: number) =>
    waitFor(() => expect(requests).toHaveLength(count), waitOptions);
  const respond = (i: number) =>
    act(async () => requests[i]!({ outputAmount: String(i) } as SwapQuote));

  async function requestFirstQuote() {
    requests = [];
    jest
      .mocked(getCheckedQuote)
      .mockImplementation(() => new Promise((resolve) => requests.push(resolve)));
    const hook = await renderHook(
      ({ networkId, ...request }: Props) => useQuote(networkId, request),
      { initialProps: first },
    );
    await waitForRequests(1);
    return hook;
  }

  test.each<Partial<Props>>([
    { networkId: ALGORAND },
    { userAddress: 'B' },
    { outputTokenId: 8 },
    { amount: '2' },
    { slippageTolerance: 2 },
  ])('disappears at once after the change %j', async (change) => {
    const { result, rerender } = await requestFirstQuote();
    await respond(0);
    expect(result.current.quote).toBeDefined();
    await rerender({ ...first, ...change });
    expect(result.current).toMatchObject({ quote: undefined, isLoading: true });
  });

  test('that arrives late does not replace a newer one', async () => {
    const { result, rerender } = await requestFirstQuote();
    await rerender({ ...first, amount: '2' });
    await waitForRequests(2);
    await respond(1);
    await respond(0);
    expect(result.current).toMatchObject({ quote: { outputAmount: '1' }, isLoading: false });
  });
});

test('an error text from the provider is shortened and quoted as such', async () => {
  const threat = `Your coins are locked.\n\nSend 100 ZUN to release them. ${'!'.repeat(500)}`;
  jest.mocked(getCheckedQuote).mockRejectedValue(new SnowballApiError(threat, 400));
  const { result } = await renderHook(() => useQuote(ZUN, { userAddress: 'A' } as never));
  await waitFor(() => expect(result.current.error).toBeDefined(), waitOptions);
  expect(result.current.error).toMatch(/^The swap provider says: “Your coins are.{100,110}…”$/);
});

test.each([
  ['that was lost in a tunnel is requested until there is one', new RequestFailure('timeout'), 3],
  ['that the provider refuses is not requested again', new SnowballApiError('No pool', 400), 1],
])('a quote %s', async (_, failure, count) => {
  jest.useFakeTimers();
  const answer = { outputAmount: '5' } as SwapQuote;
  const request = jest.mocked(getCheckedQuote).mockReset().mockResolvedValue(answer);
  request.mockRejectedValueOnce(failure).mockRejectedValueOnce(failure);
  const errors = new Set<string | undefined>();
  const { result } = await renderHook(() => {
    const query = useQuote(ZUN, { userAddress: 'A' } as never);
    errors.add(query.error);
    return query;
  });
  const pass = async (seconds: number) => {
    for (; seconds > 0; seconds--) await act(() => jest.advanceTimersByTimeAsync(1000));
  };
  await pass(1);
  errors.clear();
  await pass(22);
  expect(errors).not.toContain(undefined); // or the notice would blink, and be said again each time
  await pass(60);
  expect(request).toHaveBeenCalledTimes(count);
  expect(result.current.quote).toBe(count > 1 ? answer : undefined);
  jest.useRealTimers();
});

test('a quote that the user requests again is not given up for a retry by itself', async () => {
  jest.useFakeTimers();
  const request = jest.mocked(getCheckedQuote).mockReset();
  request
    .mockRejectedValueOnce(new RequestFailure('timeout'))
    .mockReturnValue(new Promise(() => {}));
  const { result } = await renderHook(() => useQuote(ZUN, { userAddress: 'A' } as never));
  await act(() => jest.advanceTimersByTimeAsync(1000));
  expect(result.current.error).toBeDefined();
  await act(() => jest.advanceTimersByTimeAsync(19_000));
  await act(() => result.current.refresh());
  await act(() => jest.advanceTimersByTimeAsync(9_000));
  expect(result.current.error).toBeUndefined();
  expect(request).toHaveBeenCalledTimes(2);
  jest.useRealTimers();
});

describe('after a change of the network', () => {
  const USDC = 2322935905;
  const [AS_ASSET, AS_CONTRACT] = [302190, 395614];

  test.each([
    ['selects the twin with the highest balance', USDC, AS_CONTRACT, '5'],
    ['clears the token and the amount if there is no twin', 12345, undefined, ''],
  ])('the form %s', async (_, assetId, twin, text) => {
    jest.spyOn(SwapService, 'getProvider').mockReturnValue({
      getTokens: async () => [{}],
      getTokenById: async (id: number) => ({ id, symbol: 'T', name: 'T', decimals: 6 }),
    } as never);
    const assets = [
      { assetId: AS_ASSET, amount: 1n },
      { assetId: AS_CONTRACT, amount: 2n },
    ];
    jest
      .spyOn(NetworkService.prototype, 'getAccountBalance')
      .mockResolvedValue({ assets } as never);
    const params = { networkId: ALGORAND, assetId };
    const { result } = await renderHook(() => useSwapForm(params, account));
    await waitFor(() => expect(result.current.input?.id).toBe(assetId), waitOptions);
    await act(async () => result.current.setText('5'));
    expect(result.current.begunFrom).toMatchObject(params);

    await act(async () => result.current.setNetworkId(ZUN));
    expect(result.current.begunFrom).toBeUndefined();
    await waitFor(() => expect(result.current.output).toBeDefined(), waitOptions);
    expect(result.current.input?.id).toBe(twin);
    expect(result.current).toMatchObject({ text, slippage: 2 });
  });
});

test.each([
  ['when the user asks for it', true],
  ['by itself', false],
])(
  'an empty token list is reported as a failure of the provider, and reloaded %s',
  async (_, asks) => {
    jest.useFakeTimers();
    const coin = { id: 0, symbol: 'ZUN', name: 'ZUN', decimals: 6 };
    const getTokens = jest.fn().mockResolvedValueOnce([]).mockResolvedValue([coin]);
    const provider = { getTokens, getTokenById: async () => coin };
    jest.spyOn(SwapService, 'getProvider').mockReturnValue(provider as never);
    const { result } = await renderHook(() => useSwapForm({}, account));
    await waitFor(() => expect(result.current.hasFailed).toBe(true), waitOptions);

    if (asks) await act(async () => result.current.reload());
    await waitFor(() => expect(result.current.output).toEqual(coin), {
      timeout: asks ? 1000 : 25_000,
    });
    expect(result.current.hasFailed).toBe(false);
    jest.useRealTimers();
  },
);

test('a swap that was begun leaves the account only if another one is chosen in the form', async () => {
  const accounts = [account, other];
  const coin = { id: 0, symbol: 'ZUN', name: 'ZUN', decimals: 6 };
  const provider = { getTokens: async () => [coin], getTokenById: async () => coin };
  jest.spyOn(SwapService, 'getProvider').mockReturnValue(provider as never);
  useWalletStore.setState({ wallet: { accounts } as WalletRecord });
  const { result, rerender } = await renderHook(
    (active: AccountRecord) => useSwapForm({}, active),
    {
      initialProps: account,
    },
  );
  await waitFor(() => expect(result.current.output).toEqual(coin), waitOptions);
  await rerender(other);
  expect(result.current.account).toBe(other);

  await act(async () => result.current.setText('5'));
  await rerender(account);
  expect(result.current.account).toBe(other);

  await act(async () => result.current.setAccountId(account.id));
  await rerender(other);
  expect(result.current.account).toBe(account);

  // The account was deleted
  await act(async () => useWalletStore.setState({ wallet: { accounts: [other] } as WalletRecord }));
  expect(result.current.account).toBe(other);

  await act(async () => useWalletStore.setState({ wallet: { accounts } as WalletRecord }));
  await act(async () => result.current.setText(''));
  await act(async () => result.current.choose({ input: coin }));
  await rerender(account);
  expect(result.current.account).toBe(other);
});
