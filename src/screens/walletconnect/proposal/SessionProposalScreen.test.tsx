import { NavigationContainer } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { Alert } from 'react-native';

import {
  balanceOf,
  createWatchWallet,
  deferred,
  mockBalances,
} from '~/tests/support/walletFixture';
import type { RouteParamList } from '@/navigation/routes';
import { MultiAccountWalletService } from '@/services/accounts/MultiAccountWalletService';
import { defaultThemeContext, ThemeContext } from '@/theme/ThemeContext';
import { SessionProposalScreen } from './SessionProposalScreen';

const Stack = createNativeStackNavigator<RouteParamList>();

async function open() {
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
}

test('who has only watch accounts reads what a dApp needs', async () => {
  mockBalances((address) => balanceOf(address, 0n));
  await createWatchWallet(2);
  await open();
  expect(await screen.findByText(/^None of your accounts can sign/)).toBeVisible();
});

test('accounts that could not be loaded are not said to be unable to sign, and can be loaded again', async () => {
  jest.spyOn(console, 'error').mockReturnValue();
  const alert = jest.spyOn(Alert, 'alert').mockReturnValue();
  mockBalances((address) => balanceOf(address, 0n));
  await createWatchWallet(1);
  jest.spyOn(MultiAccountWalletService, 'getAllAccounts').mockRejectedValueOnce(new Error('Busy'));
  await open();
  await waitFor(() => expect(alert.mock.lastCall?.[1]).toBe('Failed to load accounts'));
  for (const text of [/^None of your accounts/, /^Please select/])
    expect(screen.queryByText(text)).toBeNull();
  expect(screen.queryByLabelText('Loading accounts')).toBeNull();
  await fireEvent.press(screen.getByRole('button', { name: 'Try Again' }));
  expect(await screen.findByText(/^None of your accounts can sign/)).toBeVisible();
});

test('who has rejected a dApp hears nothing of accounts that could not be loaded for it', async () => {
  jest.spyOn(console, 'error').mockReturnValue();
  const alert = jest.spyOn(Alert, 'alert').mockReset().mockReturnValue();
  const accounts = deferred<never>();
  const load = jest.spyOn(MultiAccountWalletService, 'getAllAccounts').mockReset();
  load.mockReturnValue(accounts.promise);
  await open();
  await waitFor(() => expect(load).toHaveBeenCalled());
  await screen.unmount();
  await act(async () => accounts.reject(new Error('The node does not respond')));
  expect(alert).not.toHaveBeenCalled();
});
