import { render, screen } from '@testing-library/react-native';
import { SafeAreaProvider } from 'react-native-safe-area-context';

import { balanceOf } from '~/tests/support/walletFixture';
import type { AccountBalance } from '@/services/network/types';
import { SwapService } from '@/services/swap/SwapService';
import type { SwapProvider, SwapToken } from '@/services/swap/types';
import { defaultThemeContext, ThemeContext } from '@/theme/ThemeContext';
import { TokenSelector } from './TokenSelector';

const phone = {
  frame: { x: 0, y: 0, width: 390, height: 844 },
  insets: { top: 47, left: 0, right: 0, bottom: 34 },
};
let mockBalance: AccountBalance;
jest.mock('@gorhom/bottom-sheet', () => jest.requireActual('@gorhom/bottom-sheet/mock'));
jest.mock('./useSwapBalance', () => ({
  useSwapBalance: () => ({ balance: mockBalance }),
}));

const open = (
  tokens: Partial<SwapToken>[],
  options?: { ownedOnly: true; excludeTokenId: number },
  getTokens = async () => tokens,
) => {
  jest.spyOn(SwapService, 'getProvider').mockReturnValue({ getTokens } as unknown as SwapProvider);
  return render(
    <ThemeContext.Provider value={defaultThemeContext}>
      <SafeAreaProvider initialMetrics={phone}>
        <TokenSelector
          visible
          accountId="a"
          networkId="zun-mainnet"
          onClose={() => {}}
          onSelect={() => {}}
          {...options}
        />
      </SafeAreaProvider>
    </ThemeContext.Provider>,
  );
};

test.each([
  [5n, /^The only token you can swap is the one to receive/],
  [0n, "You don't have any tokens to swap"],
])(
  'with %s coins, which are what the swap would buy, nothing can be sold',
  async (amount, text) => {
    mockBalance = balanceOf('A', amount);
    const coin = { id: 0, symbol: 'ZUN', name: 'ZUN', decimals: 6 };
    await open([coin], { ownedOnly: true, excludeTokenId: 0 });
    expect(await screen.findByText(text)).toBeOnTheScreen();
  },
);

test('screen readers say which token is verified', async () => {
  mockBalance = balanceOf('A', 5n);
  const gold = { symbol: 'GOLD', name: 'Gold', decimals: 6 };
  await open([
    { ...gold, id: 7, verified: true },
    { ...gold, id: 8, verified: false },
  ]);
  const button = (name: string) => screen.findByRole('button', { name });
  expect(await button('GOLD, Gold, ID: 7, verified')).toBeOnTheScreen();
  expect(await button('GOLD, Gold, ID: 8')).toBeOnTheScreen();
});

test('a list that could not be loaded in a tunnel appears after it', async () => {
  jest.useFakeTimers();
  mockBalance = balanceOf('A', 5n);
  const gold = { id: 7, symbol: 'GOLD', name: 'Gold', decimals: 6 };
  const getTokens = jest.fn<Promise<Partial<SwapToken>[]>, []>();
  await open([], undefined, getTokens.mockResolvedValueOnce([]).mockResolvedValue([gold]));
  await screen.findByRole('button', { name: 'Try Again' });
  await screen.findByRole('button', { name: /^GOLD/ }, { timeout: 25_000 });
  jest.useRealTimers();
});
