import { createNavigationContainerRef, NavigationContainer } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { SafeAreaProvider } from 'react-native-safe-area-context';

import type { RouteParamList, SendRouteParams } from '@/navigation/routes';
import { SendScreen } from '@/screens/send/SendScreen';
import { IlumoService } from '@/services/network/names/ilumo';
import { TransactionService } from '@/services/transactions/TransactionService';
import { useWalletStore } from '@/stores/walletStore';
import { defaultThemeContext, ThemeContext } from '@/theme/ThemeContext';
import { balanceOf, createWatchWallet, mockBalances } from './walletFixture';

const Stack = createNativeStackNavigator<RouteParamList>();
const phone = {
  frame: { x: 0, y: 0, width: 390, height: 844 },
  insets: { top: 47, left: 0, right: 0, bottom: 34 },
};

/** Renders the form with a wallet of two accounts. */
export async function open(
  params?: SendRouteParams,
  answer: Parameters<typeof mockBalances>[0] = (address) => balanceOf(address, 9_000_000n),
) {
  mockBalances(answer);
  const { accounts } = await createWatchWallet(2);
  const { wallet } = useWalletStore.getState();
  const key = { type: 'standard', mnemonic: '', hasBackup: true } as const;
  useWalletStore.setState({
    wallet: { ...wallet!, accounts: accounts.map((account) => ({ ...account, ...key })) },
  });
  const navigation = createNavigationContainerRef<RouteParamList>();
  await render(
    <ThemeContext.Provider value={defaultThemeContext}>
      <SafeAreaProvider initialMetrics={phone}>
        <NavigationContainer ref={navigation} initialState={{ routes: [{ name: 'Send', params }] }}>
          <Stack.Navigator screenOptions={{ headerShown: false }}>
            <Stack.Screen name="Send" component={SendScreen} />
            <Stack.Screen name="TransactionConfirmation">{() => null}</Stack.Screen>
            <Stack.Screen name="HomeMain">{() => null}</Stack.Screen>
            <Stack.Screen name="QRScanner">{() => null}</Stack.Screen>
          </Stack.Navigator>
        </NavigationContainer>
      </SafeAreaProvider>
    </ThemeContext.Provider>,
  );
  await pass(10);
  return { accounts, navigation };
}

export const pass = (ms: number) => act(() => jest.advanceTimersByTimeAsync(ms));
export const type = (label: string, text: string) =>
  fireEvent.changeText(screen.getByLabelText(label), text);
export const button = () => screen.getByRole('button', { name: /Send Transaction|Sending/ });

/** Every payment is valid, and nobody is found by name. Must be called at the top of the test file. */
export function mockSendServices(): void {
  beforeEach(() => {
    jest.useFakeTimers();
    for (const level of ['log', 'warn', 'error'] as const) {
      jest.spyOn(console, level).mockImplementation();
    }
    jest.spyOn(IlumoService.prototype, 'searchNames').mockResolvedValue([]);
    jest.spyOn(IlumoService.prototype, 'getNames').mockResolvedValue(new Map());
    jest.spyOn(TransactionService, 'validateTransaction').mockResolvedValue([]);
    const cost = { fee: 1000n, total: 0n };
    jest.spyOn(TransactionService, 'estimateTransactionCost').mockResolvedValue(cost);
  });
  afterEach(() => {
    jest.restoreAllMocks();
    jest.useRealTimers();
  });
}
