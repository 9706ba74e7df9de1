import { NavigationContainer } from '@react-navigation/native';
import { act, render, screen } from '@testing-library/react-native';
import { Profiler } from 'react';

import type { LoadState } from '@/stores/wallet/types';
import { emptyAccountState } from '@/stores/wallet/accountState';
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
  jest.spyOn(console, 'warn').mockReturnValue(); // no theme around it
});

test('the place of the value is never empty while a balance arrives', async () => {
  const seen: string[] = [];
  const look = () => {
    const isLoading = screen.queryByText('Loading balance...') !== null;
    seen.push(isLoading ? 'skeleton' : screen.queryByText('Algorand') ? 'value' : 'nothing');
  };
  await render(
    <NavigationContainer>
      <Profiler id="card" onRender={() => seen.length > 0 && look()}>
        <Card />
      </Profiler>
    </NavigationContainer>,
  );
  look();
  await act(async () =>
    useWalletStore.setState({
      accountStates: { [accountId]: { ...emptyAccountState, multiNetworkBalance: balance } },
    } as never),
  );
  look();
  expect(seen[0]).toBe('skeleton');
  expect(seen.at(-1)).toBe('value');
  expect(seen).not.toContain('nothing');
});
