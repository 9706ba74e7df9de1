import { NavigationContainer } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { act, render, screen } from '@testing-library/react-native';
import { Text } from 'react-native';

import { createWatchWallet, mockBalances, balanceOf } from '~/tests/support/walletFixture';
import type { AssetRouteParams, RouteParamList } from '@/navigation/routes';
import { useWalletStore } from '@/stores/walletStore';
import { useHoldings } from './useHoldings';

const Stack = createNativeStackNavigator<RouteParamList>();

function AssetPage({ route }: { route: { params: AssetRouteParams } }) {
  useHoldings(route.params);
  return <Text>Asset</Text>;
}

test('the page of an asset stays open until another account is active, even if it opens before the wallet is loaded', async () => {
  for (const level of ['log', 'warn'] as const) jest.spyOn(console, level).mockReturnValue();
  mockBalances((address) => balanceOf(address, 1n));
  const { accounts } = await createWatchWallet(2);
  const [first, second] = accounts.map(({ id }) => id);
  useWalletStore.setState({ wallet: null });

  const params = { accountId: first!, assetId: 0, assetName: 'ZUN' };
  const routes = [{ name: 'HomeMain' }, { name: 'AssetDetail', params }];
  await render(
    <NavigationContainer initialState={{ index: 1, routes }}>
      <Stack.Navigator>
        <Stack.Screen name="HomeMain">{() => <Text>Home</Text>}</Stack.Screen>
        <Stack.Screen name="AssetDetail" component={AssetPage} />
      </Stack.Navigator>
    </NavigationContainer>,
  );
  expect(screen.getByText('Asset')).toBeOnTheScreen();
  await act(() => useWalletStore.getState().initialize());
  expect(screen.getByText('Asset')).toBeOnTheScreen();
  await act(() => useWalletStore.getState().setActiveAccount(second!));
  expect(screen.queryByText('Asset')).toBeNull();
});
