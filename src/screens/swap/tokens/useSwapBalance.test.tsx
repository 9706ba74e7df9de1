import { renderHook, waitFor } from '@testing-library/react-native';

import type { WalletRecord } from '@/services/model/types';
import { NetworkService } from '@/services/network/NetworkService';
import type { AccountBalance, MultiNetworkBalance } from '@/services/network/types';
import { useNetworkStore } from '@/stores/networkStore';
import { newAccountState } from '@/stores/wallet/accountState';
import { useWalletStore } from '@/stores/walletStore';
import { useSwapBalance } from './useSwapBalance';

const UNIT = 420069;
const networkId = 'zun-mainnet';

test.each([networkId, 'algorand-mainnet'] as const)(
  'tokens that Home knows stay while their index is silent, with %s as the active network',
  async (currentNetwork) => {
    const [id, address] = ['a', 'A'];
    const wallet = { accounts: [{ id, address }] } as WalletRecord;
    const balance = {
      address,
      amount: 5n,
      minBalance: 0n,
      assets: [],
      lacksTokens: true,
    } as unknown as AccountBalance;
    const row = { assetId: UNIT, amount: 7n, decimals: 8, assetType: 'arc200' };
    const multiNetworkBalance = {
      address,
      assets: [{ ...row, sourceBalances: [{ networkId, balance: row }] }],
      perNetworkAmounts: { [networkId]: 5n },
      perNetworkPrices: {},
    } as unknown as MultiNetworkBalance;
    jest.spyOn(NetworkService.prototype, 'getAccountBalance').mockResolvedValue(balance);
    useNetworkStore.setState({ currentNetwork });
    useWalletStore.setState({
      wallet,
      accountStates: { [id]: { ...newAccountState, balance, multiNetworkBalance } },
      loadAccountBalance: async () => {},
    });

    const { result } = await renderHook(() => useSwapBalance(id, networkId));
    await waitFor(() => expect(result.current.balance?.assets).toEqual([row]));
  },
);
