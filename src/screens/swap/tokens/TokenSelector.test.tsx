import { render, screen } from '@testing-library/react-native';
import { SafeAreaProvider } from 'react-native-safe-area-context';

import { balanceOf } from '~/tests/support/walletFixture';
import type { AccountBalance } from '@/services/network/types';
import { SwapService } from '@/services/swap/SwapService';
import type { SwapProvider } from '@/services/swap/types';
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

test.each([
  [5n, /^The only token you have is the one to receive/],
  [0n, "You don't have any tokens to swap"],
])(
  'with %s coins, which are what the swap would buy, nothing can be sold',
  async (amount, text) => {
    mockBalance = balanceOf('A', amount);
    const getTokens = async () => [{ id: 0, symbol: 'ZUN', name: 'ZUN', decimals: 6 }];
    jest
      .spyOn(SwapService, 'getProvider')
      .mockReturnValue({ getTokens } as unknown as SwapProvider);
    await render(
      <ThemeContext.Provider value={defaultThemeContext}>
        <SafeAreaProvider initialMetrics={phone}>
          <TokenSelector
            visible
            ownedOnly
            accountId="a"
            networkId="zun-mainnet"
            excludeTokenId={0}
            onClose={() => {}}
            onSelect={() => {}}
          />
        </SafeAreaProvider>
      </ThemeContext.Provider>,
    );
    expect(await screen.findByText(text)).toBeOnTheScreen();
  },
);
