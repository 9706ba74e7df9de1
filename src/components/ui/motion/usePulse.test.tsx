/*
 * Checks that a pulsing icon stops requesting animation frames while it is covered, and starts
 * again afterwards. Covering happens in two ways: by another screen in a real native stack, and by
 * `InertView`, as for overlays. The test moves fake time forward and counts the calls of
 * `requestAnimationFrame`.
 */
import { createNavigationContainerRef, NavigationContainer } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { act, render } from '@testing-library/react-native';
import { PulsingIcon } from '@/components/ui/content/PulsingIcon';
import { InertView } from '@/components/ui/overlays/InertView';

const Stack = createNativeStackNavigator<{ Home: undefined; Settings: undefined }>();
/**
 * Lets the test navigate from outside the component tree.
 */
const navigation = createNavigationContainerRef<{ Home: undefined; Settings: undefined }>();

const Home = () => <PulsingIcon name="gift" color="#000000" scale={1.1} duration={800} />;
const app = (isCovered: boolean) => (
  <InertView isCovered={isCovered}>
    <NavigationContainer ref={navigation}>
      <Stack.Navigator>
        <Stack.Screen name="Home" component={Home} />
        <Stack.Screen name="Settings">{() => null}</Stack.Screen>
      </Stack.Navigator>
    </NavigationContainer>
  </InertView>
);

afterEach(() => {
  jest.useRealTimers();
});

test('an icon pulses, but asks for no frames while a screen, a sheet or the lock screen covers it', async () => {
  jest.useFakeTimers();
  // Spied on after the fake timers are installed, because they replace this function too.
  const frames = jest.spyOn(globalThis, 'requestAnimationFrame');
  // The first second lets a change settle, as the animation back to rest needs frames too. Only
  // the frames of the next second count.
  const pulses = async () => {
    await act(async () => jest.advanceTimersByTime(1000));
    frames.mockClear();
    await act(async () => jest.advanceTimersByTime(1000));
    return frames.mock.calls.length > 0;
  };

  const { rerender } = await render(app(false));
  expect(await pulses()).toBe(true);
  await act(async () => navigation.navigate('Settings'));
  expect(await pulses()).toBe(false);
  await act(async () => navigation.goBack());
  expect(await pulses()).toBe(true);
  // Home has the focus again here, so only the covering can stop the pulse.
  await rerender(app(true));
  expect(await pulses()).toBe(false);
  await rerender(app(false));
  expect(await pulses()).toBe(true);
});
