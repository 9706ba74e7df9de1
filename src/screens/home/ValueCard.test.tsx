import { NavigationContainer } from '@react-navigation/native';
import { act, render, screen } from '@testing-library/react-native';
import { Profiler } from 'react';

import type { LoadState } from '@/stores/wallet/types';
import { newAccountState } from '@/stores/wallet/accountState';
import { useMultiNetworkBalance, useWalletStore } from '@/stores/walletStore';
import { ValueCard } from './ValueCard';

const accountId = 'alice';
const balance = {
  address: 'ADDRESS',
  assets: [],
  sourceNetworks: ['zun-mainnet', 'algorand-mainnet'] as const,
  perNetworkAmounts: { 'zun-mainnet': 2_000_000n, 'algorand-mainnet': 0n },
  perNetworkPrices: { 'zun-mainnet': 3, 'algorand-mainnet': 1 },
  timestamp: 1,
};

function Card() {
  const isLoaded = useMultiNetworkBalance(accountId).balance !== undefined;
  const loadState: LoadState = isLoaded ? 'done' : 'running';
  return <ValueCard {...{ accountId, loadState }} isUpdating={false} onRetry={() => {}} />;
}

beforeEach(() => {
  jest.spyOn(console, 'warn').mockReturnValue(); // there is no theme provider
});

test('there is always a skeleton or a value while a balance is loading', async () => {
  const seen: string[] = [];
  const record = () => {
    const isLoading = screen.queryByText('Loading balance...') !== null;
    seen.push(isLoading ? 'skeleton' : screen.queryByText('Algorand') ? 'value' : 'nothing');
  };
  await render(
    <NavigationContainer>
      <Profiler id="card" onRender={() => seen.length > 0 && record()}>
        <Card />
      </Profiler>
    </NavigationContainer>,
  );
  record();
  await act(async () =>
    useWalletStore.setState({
      accountStates: { [accountId]: { ...newAccountState, multiNetworkBalance: balance } },
    } as never),
  );
  record();
  expect(seen[0]).toBe('skeleton');
  expect(seen.at(-1)).toBe('value');
  expect(seen).not.toContain('nothing');
});
