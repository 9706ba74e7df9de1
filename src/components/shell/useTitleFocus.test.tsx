import { createBottomTabNavigator } from '@react-navigation/bottom-tabs';
import { createNavigationContainerRef, NavigationContainer } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { AccessibilityInfo, Platform, Text, TextInput, type TextProps } from 'react-native';

import { AppModal } from '@/components/modals/AppModal';
import { keepFocusOnTab, useTitleFocus } from './useTitleFocus';

jest.unmock('@/components/ui/overlays/useExclusiveOverlay');

const Tabs = createBottomTabNavigator();
const Stack = createNativeStackNavigator();
const navigation = createNavigationContainerRef<Record<string, object | undefined>>();
const sendEvent = jest.mocked(AccessibilityInfo.sendAccessibilityEvent);

/** Returns the titles that have got TalkBack's focus since the last call. */
async function focused() {
  await act(async () => jest.advanceTimersByTime(2000));
  const views: unknown[] = sendEvent.mock.calls.map(([view]) => view);
  const titles = views.map((view) => (view as { props: TextProps }).props.children);
  sendEvent.mockClear();
  return titles;
}

const open = (name: string) => act(async () => navigation.navigate(name));

const Page = ({ route }: { route: { name: string } }) => (
  <Text ref={useTitleFocus()}>{route.name}</Text>
);

const Home = () => (
  <Stack.Navigator>
    <Stack.Screen name="Wallet" component={Page} />
    <Stack.Screen name="Send" component={Page} />
  </Stack.Navigator>
);

const app = (isSigning = false) => (
  <>
    <NavigationContainer ref={navigation}>
      <Tabs.Navigator screenListeners={{ tabPress: keepFocusOnTab }}>
        <Tabs.Screen name="Home" component={Home} />
        <Tabs.Screen name="Friends" component={Page} />
      </Tabs.Navigator>
    </NavigationContainer>
    <AppModal visible={isSigning} />
  </>
);

beforeAll(() => void jest.useFakeTimers());
beforeEach(() => void jest.replaceProperty(Platform, 'OS', 'android'));
afterEach(() => void jest.restoreAllMocks());
afterAll(() => void jest.useRealTimers());

test('the title of each page that opens gets the focus, but a pressed tab keeps it', async () => {
  await render(app());
  expect(await focused()).toEqual(['Wallet']);
  await open('Send');
  expect(await focused()).toEqual(['Send']);
  await act(async () => navigation.goBack());
  expect(await focused()).toEqual(['Wallet']);
  for (const tab of [/Friends/, /Home/]) {
    await fireEvent.press(screen.getByRole('button', { name: tab }));
    expect(await focused()).toEqual([]);
  }
  await open('Friends'); // from a button on the page
  expect(await focused()).toEqual(['Friends']);
});

test('a modal above the page keeps the focus, and so does a text field of the page', async () => {
  const { rerender } = await render(app());
  expect(await focused()).toEqual(['Wallet']);
  await rerender(app(true));
  await open('Send');
  expect(await focused()).toEqual([]);
  await rerender(app());

  const field = {} as ReturnType<typeof TextInput.State.currentlyFocusedInput>;
  const findField = jest.spyOn(TextInput.State, 'currentlyFocusedInput').mockReturnValue(field);
  await open('Wallet');
  expect(await focused()).toEqual(['Wallet']); // the field was on the last page
  findField.mockReturnValueOnce(undefined);
  await open('Send');
  expect(await focused()).toEqual([]);
});
