/*
 * Renders the Discover screen in a real navigator with a fake web view and walks through three
 * ways back from a load error: a press on the notice, a return to the screen, and a server that
 * answers again. Timers are fake, so the checks run only as the test advances the clock. The steps
 * share one mounted screen, so their order matters: each failure needs the page to be visible
 * again first.
 */
import { createNavigationContainerRef, NavigationContainer } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import type { WebViewProps } from 'react-native-webview';
import { DiscoverScreen } from './DiscoverScreen';

/** A press simulates a loading error. */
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
/**
 * Needs a visible page: `page()` is null while the notice is shown.
 */
const fail = () => fireEvent.press(page()!);

test('a page that failed to load is retried by a press, when the user returns, and once its server responds', async () => {
  jest.useFakeTimers();
  jest.spyOn(console, 'error').mockReturnValue();
  const request = jest.spyOn(globalThis, 'fetch').mockRejectedValue(new Error('offline'));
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
  // Six intervals of ten seconds have passed, but a screen without the focus runs no checks.
  expect(request).not.toHaveBeenCalled();
  await act(async () => container.goBack());
  expect(page()).not.toBeNull();

  await fail();
  await act(async () => jest.advanceTimersByTimeAsync(30_000));
  // Rejected requests count as unavailable, so the notice stays.
  expect(page()).toBeNull();
  expect(request).toHaveBeenCalled();
  // An empty `Response` has status 200, which is below the limit of 500.
  request.mockResolvedValue(new Response());
  await act(async () => jest.advanceTimersByTimeAsync(20_000));
  expect(page()).not.toBeNull();
});
