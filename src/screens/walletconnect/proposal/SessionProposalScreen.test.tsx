import { NavigationContainer } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { render, screen } from '@testing-library/react-native';

import { balanceOf, createWatchWallet, mockBalances } from '~/tests/support/walletFixture';
import type { RouteParamList } from '@/navigation/routes';
import { defaultThemeContext, ThemeContext } from '@/theme/ThemeContext';
import { SessionProposalScreen } from './SessionProposalScreen';

const Stack = createNativeStackNavigator<RouteParamList>();

test('who has only watch accounts reads what a dApp needs', async () => {
  mockBalances((address) => balanceOf(address, 0n));
  await createWatchWallet(2);
  const peerMeta = { name: 'Tip Jar', description: '', url: '', icons: [] };
  const sessionRequest = { id: 1, topic: 'topic', peerMeta, chainId: 416001 };
  await render(
    <ThemeContext.Provider value={defaultThemeContext}>
      <NavigationContainer>
        <Stack.Navigator>
          <Stack.Screen
            name="WalletConnectSessionProposal"
            component={SessionProposalScreen}
            initialParams={{ version: 1, sessionRequest }}
          />
        </Stack.Navigator>
      </NavigationContainer>
    </ThemeContext.Provider>,
  );
  expect(await screen.findByText(/^None of your accounts can sign/)).toBeVisible();
});
