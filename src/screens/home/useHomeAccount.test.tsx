import { act, renderHook } from '@testing-library/react-native';

import { balanceOf, createWatchWallet, mockBalances } from '~/tests/support/walletFixture';
import { reportRequest } from '@/platform/http/reconnections';
import { NetworkService } from '@/services/network/NetworkService';
import { AuthProvider } from '@/stores/auth/AuthProvider';
import { useNetworkStore } from '@/stores/networkStore';
import { useWalletStore } from '@/stores/walletStore';
import { useHomeAccount } from './useHomeAccount';

test('after a start without reception, the network is known to respond as soon as it does', async () => {
  for (const level of ['log', 'warn', 'error'] as const)
    jest.spyOn(console, level).mockReturnValue();
  const { accounts } = await createWatchWallet(2);
  mockBalances((address) => balanceOf(address, 1n));
  const check = jest.spyOn(NetworkService.prototype, 'checkNetworkHealth');
  const status = { isConnected: false, indexerHealth: false, lastSync: 1, algodHeight: 0 };
  const isConnected = () => useNetworkStore.getState().status['zun-mainnet'].isConnected;

  await renderHook(() => useHomeAccount(), { wrapper: AuthProvider });
  expect(check).not.toHaveBeenCalled(); // the start checks it
  check.mockResolvedValue(status);
  await act(() => useNetworkStore.getState().refreshNetworkStatus());
  reportRequest(false);
  check.mockResolvedValue({ ...status, isConnected: true });
  await act(async () => reportRequest(true));
  expect(isConnected()).toBe(true);

  check.mockResolvedValue(status);
  await act(() => useWalletStore.getState().setActiveAccount(accounts[1]!.id));
  expect(isConnected()).toBe(false);
});
