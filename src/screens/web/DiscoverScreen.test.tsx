import { createNavigationContainerRef, NavigationContainer } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import type { WebViewProps } from 'react-native-webview';
import { DiscoverScreen } from './DiscoverScreen';

/** Fails to load when it is pressed. */
jest.mock('@/platform/views/WebView', () => {
  const { Text } = jest.requireActual('react-native');
  return {
    WebView: ({ onError }: WebViewProps) => (
      <Text onPress={() => onError!({ nativeEvent: { description: 'offline' } } as never)}>
        The page
      </Text>
    ),
  };
});

const page = () => screen.queryByText('The page');
const fail = () => fireEvent.press(page()!);

test('a page that did not load is tried again by a press, on return, and once it is back', async () => {
  jest.useFakeTimers();
  jest.spyOn(console, 'error').mockReturnValue();
  const ask = jest.spyOn(globalThis, 'fetch').mockRejectedValue(new Error('offline'));
  const container = createNavigationContainerRef<{ Discover: undefined; Other: undefined }>();
  const Stack = createNativeStackNavigator<{ Discover: undefined; Other: undefined }>();
  await render(
    <NavigationContainer ref={container}>
      <Stack.Navigator>
        <Stack.Screen name="Discover" component={DiscoverScreen} />
        <Stack.Screen name="Other">{() => null}</Stack.Screen>
      </Stack.Navigator>
    </NavigationContainer>,
  );
  await fail();
  expect(page()).toBeNull();
  await fireEvent.press(screen.getByRole('button', { name: 'Try Again' }));
  expect(page()).not.toBeNull();

  await fail();
  await act(async () => container.navigate('Other'));
  await act(async () => jest.advanceTimersByTimeAsync(60_000));
  expect(ask).not.toHaveBeenCalled();
  await act(async () => container.goBack());
  expect(page()).not.toBeNull();

  await fail();
  await act(async () => jest.advanceTimersByTimeAsync(30_000));
  expect(page()).toBeNull();
  expect(ask).toHaveBeenCalled();
  ask.mockResolvedValue(new Response());
  await act(async () => jest.advanceTimersByTimeAsync(20_000));
  expect(page()).not.toBeNull();
});
