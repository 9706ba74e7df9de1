import { NavigationContainer } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { act, render } from '@testing-library/react-native';
import { AccessibilityInfo } from 'react-native';
import Toast from 'react-native-toast-message';

import type { RouteParamList } from '@/navigation/routes';
import { authStore } from '@/stores/auth/lockState';
import { navigationRef } from './navigationRef';
import { Toasts } from './Toasts';

const announce = jest.mocked(AccessibilityInfo.announceForAccessibilityWithOptions);
/** Returns a second after the change, when it would have been said. */
async function change(work: () => void) {
  await act(async () => work());
  await act(async () => jest.advanceTimersByTime(1000));
}

beforeEach(() => {
  jest.useFakeTimers();
  announce.mockClear();
});
afterEach(() => jest.useRealTimers());

test('a toast is not said before the app is unlocked', async () => {
  const setLocked = (isLocked: boolean) => change(() => authStore.setState({ isLocked }));
  await render(<Toasts />);
  await setLocked(true);
  await change(() => Toast.show({ type: 'success', text1: 'Signed' }));
  expect(announce).not.toHaveBeenCalled();
  await setLocked(false);
  expect(announce).toHaveBeenCalledWith('Signed', expect.anything());
});

test('a review ends the toast before it, and no other one covers it', async () => {
  const Stack = createNativeStackNavigator<RouteParamList>();
  await render(
    <>
      <NavigationContainer ref={navigationRef}>
        <Stack.Navigator>
          <Stack.Screen name="HomeMain">{() => null}</Stack.Screen>
          <Stack.Screen name="UniversalTransactionSigning">{() => null}</Stack.Screen>
        </Stack.Navigator>
      </NavigationContainer>
      <Toasts />
    </>,
  );
  const onHide = jest.fn();
  await change(() => Toast.show({ type: 'success', text1: 'Signed', onHide }));
  expect(announce).toHaveBeenCalledTimes(1);
  expect(onHide).not.toHaveBeenCalled();

  await change(() => navigationRef.navigate('UniversalTransactionSigning', { transactions: [] }));
  expect(onHide).toHaveBeenCalled();
  await change(() => Toast.show({ type: 'success', text1: 'Delivered late' }));
  expect(announce).toHaveBeenCalledTimes(1);
});
