import { act, renderHook } from '@testing-library/react-native';

import { createWatchWallet } from '~/tests/support/walletFixture';
import { MultiNetworkBalanceService } from '@/services/network/balances/multiNetworkBalance';
import { AVAILABLE_NETWORKS } from '@/services/network/networks';
import type { MultiNetworkBalance, TokenMapping } from '@/services/network/types';
import { reportRequest } from '@/platform/http/reconnections';
import { useWalletStore } from '@/stores/walletStore';
import { useCurrentBalance } from './useCurrentBalance';

const later = (seconds: number) => act(() => jest.advanceTimersByTimeAsync(seconds * 1000));

beforeEach(() => {
  jest.useFakeTimers();
  for (const level of ['log', 'error'] as const) jest.spyOn(console, level).mockImplementation();
});
afterEach(() => jest.useRealTimers());

test('shows money that arrives just after the user has reloaded the balance', async () => {
  const {
    accounts: [account],
  } = await createWatchWallet(1);
  useWalletStore.setState({ tokenMappings: [{} as TokenMapping] });
  let coins = 5n;
  const load = jest
    .spyOn(MultiNetworkBalanceService, 'getAggregatedBalance')
    .mockImplementation(async (address) => {
      const perNetworkAmounts = Object.fromEntries(AVAILABLE_NETWORKS.map((id) => [id, coins]));
      const sourceNetworks = AVAILABLE_NETWORKS;
      return { address, assets: [], sourceNetworks, perNetworkAmounts } as never;
    });
  const { result } = await renderHook(() => useCurrentBalance(account!.id));
  const shown = () =>
    Object.values((result.current.balance as MultiNetworkBalance).perNetworkAmounts);
  await later(60);

  await act(() => result.current.reload());
  coins = 7n;
  await later(1);
  await act(() => result.current.update());
  await later(10);
  expect(shown()).toEqual([7n, 7n]);

  load.mockClear();
  await later(600);
  expect(load).not.toHaveBeenCalled();
});

test('is loaded again as soon as a lost connection is back', async () => {
  const {
    accounts: [account],
  } = await createWatchWallet(1);
  useWalletStore.setState({ tokenMappings: [{} as TokenMapping] });
  const load = jest
    .spyOn(MultiNetworkBalanceService, 'getAggregatedBalance')
    .mockRejectedValue(new Error('No connection'));
  const { result } = await renderHook(() => useCurrentBalance(account!.id));
  await later(600); // by then, retries are minutes apart
  expect(result.current.loadState).toBe('failed');

  load.mockResolvedValue({ assets: [], sourceNetworks: AVAILABLE_NETWORKS } as never);
  reportRequest(false);
  await act(() => reportRequest(true));
  await later(1);
  expect(result.current.loadState).toBe('done');
});
