import { NavigationContainer } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { AccessibilityInfo, StyleSheet, View } from 'react-native';
import { SafeAreaInsetsContext } from 'react-native-safe-area-context';
import Toast, { type ToastShowParams } from 'react-native-toast-message';

import type { RouteParamList } from '@/navigation/routes';
import { authStore } from '@/stores/auth/lockState';
import { navigationRef } from './navigationRef';
import { Toasts } from './Toasts';

const Stack = createNativeStackNavigator<RouteParamList>();
const announce = jest.mocked(AccessibilityInfo.announceForAccessibilityWithOptions);
/** Returns a second after the change, when it would have been said. */
async function change(work: () => void) {
  await act(async () => work());
  await act(async () => jest.advanceTimersByTime(1000));
}
const show = (message: ToastShowParams) => change(() => Toast.show(message));
const setLocked = (isLocked: boolean) => change(() => authStore.setState({ isLocked }));

const openApp = () =>
  render(
    <SafeAreaInsetsContext value={{ top: 40, bottom: 0, left: 0, right: 0 }}>
      <Toasts>
        <View testID="app">
          <NavigationContainer ref={navigationRef}>
            <Stack.Navigator>
              <Stack.Screen name="HomeMain">{() => null}</Stack.Screen>
              <Stack.Screen name="UniversalTransactionSigning">{() => null}</Stack.Screen>
              <Stack.Screen name="QRScanner">{() => null}</Stack.Screen>
            </Stack.Navigator>
          </NavigationContainer>
        </View>
      </Toasts>
    </SafeAreaInsetsContext>,
  );

beforeEach(() => {
  jest.useFakeTimers();
  announce.mockClear();
});
afterEach(() => jest.useRealTimers());

test('a message waits until the app is unlocked', async () => {
  await openApp();
  await setLocked(true);
  await show({ type: 'success', text1: 'Signed', visibilityTime: 2_000 });
  await change(() => jest.advanceTimersByTime(60_000));
  expect(announce).not.toHaveBeenCalled();
  await setLocked(false);
  expect(announce).toHaveBeenCalledWith('Signed', expect.anything());
  await setLocked(true);
  await setLocked(false);
  expect(announce).toHaveBeenCalledTimes(2);
  await change(() => jest.advanceTimersByTime(2_000));
  await setLocked(true);
  await setLocked(false);
  expect(announce).toHaveBeenCalledTimes(2);
});

test('a message pushes a review down instead of covering it, and a notification is not shown there', async () => {
  const room = () => StyleSheet.flatten(screen.getByTestId('app').parent!.props.style).paddingTop;
  await openApp();
  await show({ type: 'walletConnectSuccess', text1: 'Signed' });
  let card = screen.getByText('Signed');
  while (!card.props.onLayout) card = card.parent!;
  await fireEvent(card, 'layout', { nativeEvent: { layout: { height: 90 } } });
  expect(room()).toBe(0);
  await change(() => navigationRef.navigate('UniversalTransactionSigning', { transactions: [] }));
  expect(room()).toBeGreaterThan(90);
  await change(() => jest.advanceTimersByTime(5_000));
  expect(room()).toBe(0);

  await show({ type: 'info', text1: 'Yes, sign this', onPress() {} });
  expect(room()).toBe(0);
  expect(announce).toHaveBeenCalledTimes(1);
  await change(() => navigationRef.goBack());
  expect(announce).toHaveBeenCalledTimes(1);
});

test('a message that a sheet would cover on iPhones waits until it is closed, and then for the one before', async () => {
  await openApp();
  await change(() => navigationRef.navigate('QRScanner'));
  await show({ type: 'info', text1: 'Closed' });
  expect(announce).not.toHaveBeenCalled();
  await act(async () => {
    Toast.show({ type: 'success', text1: 'Scanned' });
    navigationRef.goBack();
  });
  await change(() => {});
  expect(announce.mock.calls.map(([text]) => text)).toEqual(['Scanned']);
  await change(() => jest.advanceTimersByTime(4_000));
  expect(announce.mock.calls.map(([text]) => text)).toEqual(['Scanned', 'Closed']);
});
