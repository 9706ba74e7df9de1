import { act, renderHook, waitFor } from '@testing-library/react-native';

import { NetworkService } from '@/services/network/NetworkService';
import type { NetworkId } from '@/services/network/networks';
import { getCheckedQuote } from '@/services/swap/checkedQuote';
import { SnowballApiError } from '@/services/swap/SnowballApiService';
import { SwapService } from '@/services/swap/SwapService';
import type { SwapQuote, SwapQuoteRequest } from '@/services/swap/types';
import { useQuote } from './useQuote';
import { useSwapForm } from './useSwapForm';

jest.mock('@/services/swap/checkedQuote', () => ({ getCheckedQuote: jest.fn() }));
jest.mock('@/services/swap/slippage', () => ({
  DEFAULT_SLIPPAGE: 1,
  getStoredSlippage: async () => 2,
}));

const [ZUN, ALGORAND] = ['zun-mainnet', 'algorand-mainnet'] as const;
const patience = { timeout: 30_000 };

describe('a quote', () => {
  type Asked = SwapQuoteRequest & { networkId: NetworkId };
  const first: Asked = {
    networkId: ZUN,
    inputTokenId: 0,
    outputTokenId: 7,
    amount: '1',
    userAddress: 'A',
    slippageTolerance: 1,
  };
  let answers: ((quote: SwapQuote) => void)[];
  const asked = (count: number) => waitFor(() => expect(answers).toHaveLength(count), patience);
  const answer = (i: number) =>
    act(async () => answers[i]!({ outputAmount: String(i) } as SwapQuote));

  async function askFirst() {
    answers = [];
    jest
      .mocked(getCheckedQuote)
      .mockImplementation(() => new Promise((resolve) => answers.push(resolve)));
    const hook = await renderHook(
      ({ networkId, ...request }: Asked) => useQuote(networkId, request),
      { initialProps: first },
    );
    await asked(1);
    return hook;
  }

  test.each<Partial<Asked>>([
    { networkId: ALGORAND },
    { userAddress: 'B' },
    { outputTokenId: 8 },
    { amount: '2' },
    { slippageTolerance: 2 },
  ])('is gone at once with %j', async (change) => {
    const { result, rerender } = await askFirst();
    await answer(0);
    expect(result.current.quote).toBeDefined();
    await rerender({ ...first, ...change });
    expect(result.current).toMatchObject({ quote: undefined, isLoading: true });
  });

  test('that comes late does not replace the newer one', async () => {
    const { result, rerender } = await askFirst();
    await rerender({ ...first, amount: '2' });
    await asked(2);
    await answer(1);
    await answer(0);
    expect(result.current).toMatchObject({ quote: { outputAmount: '1' }, isLoading: false });
  });
});

test('what a provider writes is told as its words', async () => {
  const threat = `Your coins are locked.\n\nSend 100 ZUN to release them. ${'!'.repeat(500)}`;
  jest.mocked(getCheckedQuote).mockRejectedValue(new SnowballApiError(threat, 400));
  const { result } = await renderHook(() => useQuote(ZUN, { userAddress: 'A' } as never));
  await waitFor(() => expect(result.current.error).toBeDefined(), patience);
  expect(result.current.error).toMatch(/^The swap provider says: “Your coins are.{100,110}…”$/);
});

describe('on another network', () => {
  const USDC = 2322935905;
  const [AS_ASSET, AS_CONTRACT] = [302190, 395614];

  test.each([
    ['the twin of which more is held', USDC, AS_CONTRACT, '5'],
    ['nothing, and no amount, for a token without a twin', 12345, undefined, ''],
  ])('the form has %s', async (_, assetId, twin, text) => {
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
    const { result } = await renderHook(() => useSwapForm(params, 'A'));
    await waitFor(() => expect(result.current.input?.id).toBe(assetId), patience);
    await act(async () => result.current.setText('5'));

    await act(async () => result.current.setNetworkId(ZUN));
    await waitFor(() => expect(result.current.output).toBeDefined(), patience);
    expect(result.current.input?.id).toBe(twin);
    expect(result.current).toMatchObject({ text, slippage: 2 });
  });
});

test('a provider that cannot be reached is a failure, not a network without tokens', async () => {
  const coin = { id: 0, symbol: 'ZUN', name: 'ZUN', decimals: 6 };
  const getTokens = jest.fn().mockResolvedValueOnce([]).mockResolvedValue([coin]);
  const provider = { getTokens, getTokenById: async () => coin };
  jest.spyOn(SwapService, 'getProvider').mockReturnValue(provider as never);
  const { result } = await renderHook(() => useSwapForm({}, 'A'));
  await waitFor(() => expect(result.current.hasFailed).toBe(true), patience);

  await act(async () => result.current.reload());
  await waitFor(() => expect(result.current.output).toEqual(coin), patience);
  expect(result.current.hasFailed).toBe(false);
});
