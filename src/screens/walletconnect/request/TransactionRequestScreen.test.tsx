import { NavigationContainer } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { act, render, screen } from '@testing-library/react-native';
import { Text } from 'react-native';
import { deferred } from '~/tests/support/walletFixture';
import type { RouteParamList } from '@/navigation/routes';
import { ignoreTouchesUntilRead, isTouchBeforeReading } from '@/platform/input/ignoreFirstTouches';
import { MultiAccountWalletService } from '@/services/accounts/MultiAccountWalletService';
import { SIGN_METHOD } from '@/services/walletconnect/config';
import * as signRequest from '@/services/walletconnect/requests/signRequest';
import { WalletConnectService } from '@/services/walletconnect/WalletConnectService';
import { TransactionRequestScreen } from './TransactionRequestScreen';

const Stack = createNativeStackNavigator<RouteParamList>();

test('an impatient touch while a request is read does not let the next one sign it', async () => {
  // Stays unresolved until the test says so, which keeps useForwardToSigning waiting at its first
  // await.
  const reading = deferred<[]>();
  jest.spyOn(MultiAccountWalletService, 'getAllAccounts').mockReturnValue(reading.promise);
  // Without a session the hook would return before it forwards anything.
  const session = { peerMetadata: { name: 'Tip Jar' } } as never;
  jest.spyOn(WalletConnectService.getInstance(), 'getSessionOf').mockReturnValue(session);
  const request = { transactions: [], isToSign: [], chainId: '' };
  jest.spyOn(signRequest, 'readSignRequest').mockReturnValue(request as never);
  const isIgnored = (timestamp: number) =>
    isTouchBeforeReading({ nativeEvent: { timestamp } } as never);

  // The method must be SIGN_METHOD, or the screen would show its reject-only view instead of
  // forwarding.
  const requestEvent = { id: 1, topic: '', params: { request: { method: SIGN_METHOD } } };
  await render(
    <NavigationContainer>
      <Stack.Navigator>
        <Stack.Screen
          name="WalletConnectTransactionRequest"
          component={TransactionRequestScreen}
          initialParams={{ requestEvent: requestEvent as never, requestKey: '' }}
        />
        <Stack.Screen name="UniversalTransactionSigning">{() => <Text>Sign</Text>}</Stack.Screen>
      </Stack.Navigator>
    </NavigationContainer>,
  );
  // Stands for the start of the ignored period when the request screen itself opened.
  ignoreTouchesUntilRead();
  // A touch 600 ms later counts again, so that first period alone does not cover a slow load.
  expect(isIgnored(performance.now() + 600)).toBe(false);
  // The empty account list has no effect on the outcome, because readSignRequest is mocked.
  await act(async () => reading.resolve([]));
  await screen.findByText('Sign');
  // The hook calls ignoreTouchesUntilRead again just before it replaces the screen, so a touch
  // right after the change must be ignored.
  expect(isIgnored(performance.now())).toBe(true);
});
