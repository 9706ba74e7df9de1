import { createNavigationContainerRef, NavigationContainer } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { act, render } from '@testing-library/react-native';

import type { RouteParamList } from '@/navigation/routes';
import { defaultThemeContext, ThemeContext } from '@/theme/ThemeContext';
import { WalletConnectPairingScreen } from './WalletConnectPairingScreen';

const Stack = createNativeStackNavigator<RouteParamList>();

test('if the dApp never answers, the user is told so', async () => {
  jest.useFakeTimers();
  const navigation = createNavigationContainerRef<RouteParamList>();
  await render(
    <ThemeContext.Provider value={defaultThemeContext}>
      <NavigationContainer ref={navigation}>
        <Stack.Navigator>
          <Stack.Screen name="WalletConnectPairing" component={WalletConnectPairingScreen} />
          <Stack.Screen name="WalletConnectError">{() => null}</Stack.Screen>
        </Stack.Navigator>
      </NavigationContainer>
    </ThemeContext.Provider>,
  );
  await act(() => jest.advanceTimersByTime(29_000));
  expect(navigation.getCurrentRoute()!.name).toBe('WalletConnectPairing');
  await act(() => jest.advanceTimersByTime(1000));
  expect(navigation.getRootState()?.routes).toMatchObject([
    { name: 'WalletConnectError', params: { error: expect.stringContaining('not answered') } },
  ]);
  jest.useRealTimers();
});
