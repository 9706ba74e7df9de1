import { NavigationContainer } from '@react-navigation/native';
import { act, render, screen } from '@testing-library/react-native';
import { Profiler } from 'react';
import { Dimensions, StyleSheet } from 'react-native';

import type { LoadState } from '@/stores/wallet/types';
import { newAccountState } from '@/stores/wallet/accountState';
import { useMultiNetworkBalance, useWalletStore } from '@/stores/walletStore';
import { largestFittingSize } from '@/theme/fittingSize';
import { ValueCard } from './ValueCard';
import { ValueFigures } from './ValueFigures';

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
  return (
    <ValueCard accountId={accountId} loadState={loadState} isUpdating={false} onRetry={() => {}} />
  );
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

test('with the largest text of a small iPhone, a large total stays on one line', async () => {
  const window = { width: 320, height: 568, scale: 2, fontScale: 3.57 };
  Dimensions.set({ window, screen: window });
  await render(<ValueFigures total={1_234_567.89} perNetwork={{}} isIncomplete={false} />);
  const { style, maxFontSizeMultiplier } = screen.getByText('$1,234,567.89').props;
  const size =
    StyleSheet.flatten(style).fontSize * Math.min(3.57, maxFontSizeMultiplier ?? Infinity);
  expect(largestFittingSize('$1,234,567.89', [size], 320 - 68)).toBe(size);
});
