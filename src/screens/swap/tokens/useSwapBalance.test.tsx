import { renderHook } from '@testing-library/react-native';

import type { MultiNetworkBalance } from '@/services/network/types';
import { newAccountState } from '@/stores/wallet/accountState';
import { useWalletStore } from '@/stores/walletStore';
import { useSwapBalance } from './useSwapBalance';

const networkId = 'zun-mainnet';
const row = { assetId: 420069, amount: 7n, decimals: 8, assetType: 'arc200' };

test.each([
  ['a network that responded', [networkId], false],
  ['a network that did not respond', ['algorand-mainnet'], true],
])('the balance on %s is marked as stale or not', async (_which, sourceNetworks, isStale) => {
  const multiNetworkBalance = {
    assets: [{ ...row, sourceBalances: [{ networkId, balance: row }] }],
    perNetworkAmounts: { [networkId]: 5n },
    perNetworkPrices: {},
    sourceNetworks,
    lacksTokens: true,
  } as unknown as MultiNetworkBalance;
  useWalletStore.setState({
    accountStates: { a: { ...newAccountState, multiNetworkBalance, hasLoadedNetworks: true } },
    loadMultiNetworkBalance: async () => {},
  });

  const { result, rerender } = await renderHook(useSwapBalanceOn, { initialProps: networkId });
  expect(result.current).toMatchObject({
    balance: { amount: 5n, assets: [row], lacksTokens: true },
    isStale,
    hasFailed: false,
  });
  await rerender('algorand-mainnet');
  expect(result.current).toMatchObject({ balance: undefined, hasFailed: true });
});

const useSwapBalanceOn = (id: 'zun-mainnet' | 'algorand-mainnet') => useSwapBalance('a', id);
