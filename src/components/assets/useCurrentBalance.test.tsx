import { act, renderHook } from '@testing-library/react-native';

import { createWatchWallet } from '~/tests/support/walletFixture';
import { MultiNetworkBalanceService } from '@/services/network/balances/multiNetworkBalance';
import { AVAILABLE_NETWORKS } from '@/services/network/networks';
import type { MultiNetworkBalance, TokenMapping } from '@/services/network/types';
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
