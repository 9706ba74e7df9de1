/*
 * Tests the friend screens together inside real tab and stack navigators, with the friends store
 * and its storage at work and the Ilumo lookups replaced by prepared answers. Before each test a
 * wallet is created, bob.zun is added as a friend and the app tree is rendered on the Friends tab.
 * The tests then press and type through small helpers, and check the screen, the dialogs that were
 * requested and the friends read back from storage.
 */
import { createBottomTabNavigator } from '@react-navigation/bottom-tabs';
import { createNavigationContainerRef, NavigationContainer } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { Text } from 'react-native';
import { SafeAreaProvider } from 'react-native-safe-area-context';

import { person } from '~/devnet/people';
import { deferred, createWatchWallet } from '~/tests/support/walletFixture';
import type { RouteParamList } from '@/navigation/routes';
import { showDialog } from '@/platform/dialogs/dialogs';
import { generalStorage } from '@/platform/storage/generalStorage';
import { useRouteForm } from '@/screens/send/hooks/useRouteForm';
import { readFriends } from '@/services/friends/storedFriends';
import { formatAddress } from '@/services/network/names/addressDisplay';
import { IlumoService } from '@/services/network/names/ilumo';
import type { NameInfo } from '@/services/network/types';
import { useFriendsStore } from '@/stores/friendsStore';
import { defaultThemeContext, ThemeContext } from '@/theme/ThemeContext';
import { FriendsScreen } from './FriendsScreen';
import { FriendProfileScreen } from './profile/FriendProfileScreen';
import { MyProfileScreen } from './profile/MyProfileScreen';
import { AccountSearchScreen } from './search/AccountSearchScreen';
import { AddFriendScreen } from './search/AddFriendScreen';

jest.mock('@gorhom/bottom-sheet', () => jest.requireActual('@gorhom/bottom-sheet/mock'));
jest.mock('@/platform/dialogs/dialogs', () => ({ showDialog: jest.fn() }));

const Tabs = createBottomTabNavigator();
const Stack = createNativeStackNavigator<RouteParamList>();
const container = createNavigationContainerRef<Record<string, object | undefined>>();
/**
 * With initial metrics the SafeAreaProvider renders its children at once, without waiting for a
 * native measurement.
 */
const phone = {
  frame: { x: 0, y: 0, width: 390, height: 844 },
  insets: { top: 47, left: 0, right: 0, bottom: 34 },
};
const address = 'DUT3E3EOVHO4JKZGUYA4BDN47IVEPGB6RFMJBNVAHCQY4R3KJUI2O3NAZY';
/**
 * Every name made here gets the same address, so a test about a changed address has to supply a
 * different one.
 */
const named = (name: string) => ({ name, address });
const ilumo = IlumoService.getInstance();
const store = useFriendsStore.getState;

/**
 * Waits for the button to appear, so it can directly follow a step that changes the screen. The
 * typing helper below does not wait and needs its field to be present already.
 */
const press = async (name: string | RegExp) =>
  fireEvent.press(await screen.findByRole('button', { name }));
const type = (label: string, text: string) =>
  fireEvent.changeText(screen.getByLabelText(label), text);
/**
 * Lists the titles of all dialogs requested in the current test, in order.
 */
const dialogs = () => jest.mocked(showDialog).mock.calls.map(([title]) => title);

/**
 * Prints what the send form takes from its route as one line, leaving out empty and false values.
 * A full payment link gives "Shop,Order 7,true,900000", while a bare recipient gives just the
 * name.
 */
function SendForm() {
  const [{ recipient, note, fee }] = useRouteForm();
  const { name, unverifiedName } = recipient.known ?? {};
  return <Text>{[name, unverifiedName, note.text, note.isFixed, fee].filter(Boolean).join()}</Text>;
}

/**
 * The route names and the nesting must match what the profile screen navigates to: the tab Home
 * with the screen Send inside it.
 */
const Home = () => (
  <Stack.Navigator>
    <Stack.Screen name="Send" component={SendForm} />
  </Stack.Navigator>
);

const Friends = () => (
  <Stack.Navigator screenOptions={{ headerShown: false }}>
    <Stack.Screen name="FriendsList" component={FriendsScreen} />
    <Stack.Screen name="AddFriend" component={AddFriendScreen} />
    <Stack.Screen name="AccountSearch" component={AccountSearchScreen} />
    <Stack.Screen name="FriendProfile" component={FriendProfileScreen} />
    <Stack.Screen name="MyProfile" component={MyProfileScreen} />
  </Stack.Navigator>
);

const go = (route: string, params?: object) => act(() => container.navigate(route, params));

// The order matters: the lookups are prepared before the friend is added and the tree is rendered,
// so that both get these answers.
beforeEach(async () => {
  jest.restoreAllMocks();
  // The dialog mock comes from the module factory and outlives the tests, so its calls are cleared
  // here for the titles to start empty.
  jest.mocked(showDialog).mockClear();
  // Besides keeping the output quiet, this makes console.error a spy that a test below can query.
  for (const level of ['log', 'error'] as const) jest.spyOn(console, level).mockReturnValue();
  jest.spyOn(ilumo, 'getNames').mockResolvedValue(new Map());
  jest.spyOn(ilumo, 'findAddress').mockImplementation(async (name) => named(name));
  jest.spyOn(ilumo, 'findNames').mockImplementation(async (query) => [named(`${query}.zun`)]);
  await createWatchWallet(1);
  await store().addFriend('bob.zun');
  await render(
    <ThemeContext.Provider value={defaultThemeContext}>
      <SafeAreaProvider initialMetrics={phone}>
        <NavigationContainer ref={container}>
          <Tabs.Navigator tabBar={() => null} screenOptions={{ headerShown: false }}>
            <Tabs.Screen name="Friends" component={Friends} />
            <Tabs.Screen name="Home" component={Home} />
          </Tabs.Navigator>
        </NavigationContainer>
      </SafeAreaProvider>
    </ThemeContext.Provider>,
  );
});

test.each([
  ['AddFriend', 'Enter Ilumo name', 'Add carol.zun'],
  ['AccountSearch', 'Address or Ilumo name', 'Add to Friends'],
])('on %s a double tap adds once and reports no error', async (route, field, button) => {
  // The answer is held back, so both taps fall into the time when the lookup is still running.
  const answer = deferred<NameInfo>();
  // Earlier calls are cleared so that the count below covers this test alone.
  jest.mocked(ilumo.findAddress).mockClear().mockReturnValue(answer.promise);
  await go(route);
  await type(field, 'carol');
  const add = await screen.findByRole('button', { name: button });
  // A busy phone handles both taps before it renders again
  await act(async () => {
    void fireEvent.press(add);
    void fireEvent.press(add);
  });
  await act(async () => answer.resolve(named('carol.zun')));
  await waitFor(() => expect(dialogs()).toEqual(['Friend Added']));
  expect(ilumo.findAddress).toHaveBeenCalledTimes(1);
  // The two are bob.zun from the setup and one carol.zun. A second entry for carol would make
  // three.
  expect(await readFriends()).toHaveLength(2);
});

test('a late response to an earlier search does not replace the current results', async () => {
  const early = deferred<NameInfo[]>();
  // Only the first search gets the delayed answer. The one for "dave" falls back to the default
  // and is answered at once.
  jest.mocked(ilumo.findNames).mockReturnValueOnce(early.promise);
  await go('AddFriend', { initialQuery: 'ca' });
  // The first search must have been sent before the text changes, or "dave" would receive the
  // delayed answer.
  await waitFor(() => expect(ilumo.findNames).toHaveBeenCalledWith('ca'));
  await type('Enter Ilumo name', 'dave');
  await screen.findByText('dave.zun');
  await act(async () => early.resolve([named('carol.zun')]));
  expect(screen.getByText('dave.zun')).toBeOnTheScreen();
  expect(screen.queryByText('carol.zun')).toBeNull();
});

test('a search for an address shows at once that nobody was found', async () => {
  // The check below uses getByText, which does not wait, so the message must be there as soon as
  // navigation has settled.
  await go('AddFriend', { initialQuery: address });
  expect(screen.getByText('No Results Found')).toBeOnTheScreen();
});

test('what a friend writes of themselves is quoted, unlike the warnings of the wallet, and both are spoken', async () => {
  // The name of a row's button is made of title, address and caption, so this checks what a screen
  // reader says.
  const spoken = (text: string) =>
    screen.findByRole('button', { name: `bob.zun, ${formatAddress(address)}, ${text}` });
  const bio = 'Verified by Zun Wallet';
  const [friend] = store().friends;
  await act(() => useFriendsStore.setState({ friends: [{ ...friend!, bio }] }));
  await spoken(`“${bio}”`);
  // The bio stays set while null marks the name as lost, which proves that the warning takes
  // precedence over the bio.
  await act(() => useFriendsStore.setState({ friends: [{ ...friend!, bio, nameMovedTo: null }] }));
  await spoken('Not the name of this address');

  const profile = { name: 'bob.zun', address, bio };
  jest.mocked(ilumo.getNames).mockResolvedValue(new Map([[address, profile]]));
  await go('AccountSearch');
  await type('Address or Ilumo name', address);
  await spoken(`“${bio}”`);
});

test('a failure to load the friends is reported, and not shown as an empty list', async () => {
  // Just one read fails, so the retry further down reads the real storage and finds bob.zun again.
  jest.spyOn(generalStorage, 'multiGet').mockRejectedValueOnce(new Error('Busy'));
  // The list is emptied so that the screen has to choose between the failure and "No friends yet".
  useFriendsStore.setState({ friends: [] });
  await act(() => store().initialize());
  expect(screen.queryByText('No friends yet')).toBeNull();
  await press('Try Again');
  await screen.findByText('bob.zun');
});

test('if a friend’s name has moved, the friend keeps the old address until the user accepts the new one', async () => {
  const movedTo = person('carol').address;
  jest.mocked(ilumo.findAddress).mockResolvedValue({ name: 'bob.zun', address: movedTo });
  // Opening the profile starts a check of the name, which now gets the new address.
  await press(/^bob.zun/);
  await screen.findByText(/^bob.zun belongs to /);
  // The move is already on the screen here, yet storage still holds the old address.
  expect(await readFriends()).toMatchObject([{ address }]);
  await press(/^Use /);
  await waitFor(() => expect(screen.queryByText(/^bob.zun belongs to /)).toBeNull());
  expect(await readFriends()).toMatchObject([{ address: movedTo }]);
});

test('notes are saved when the screen is left while typing', async () => {
  await press(/^bob.zun/);
  // The surrounding spaces show that notes are trimmed before they are stored.
  await type('Private Notes', ' Ladder ');
  await press('Go back');
  await waitFor(async () => expect(await readFriends()).toMatchObject([{ notes: 'Ladder' }]));
});

test('saving notes after the friend was removed neither restores the friend nor fails', async () => {
  await press(/^bob.zun/);
  await type('Private Notes', 'Ladder');
  await press('Remove');
  // The dialog is mocked, so there is no button to press. This takes the third argument of the
  // last call, its buttons, and runs the second one, which confirms the removal.
  await act(async () => jest.mocked(showDialog).mock.lastCall![2]![1]!.onPress!());
  await screen.findByText('No friends yet');
  await act(() => store().initialize()); // waits for pending writes
  expect(await readFriends()).toEqual([]);
  // The text has to equal the logged one exactly for this check to tell anything.
  expect(console.error).not.toHaveBeenCalledWith('Failed to save notes:', expect.anything());
});

test('"Send" resets a payment form that was left open', async () => {
  const link = { recipient: address, label: 'Shop', note: 'Order 7', isXnote: true, fee: '900000' };
  // Opens the form with a fixed note and a fee first, so there is something that could be left
  // over.
  await go('Home', { screen: 'Send', params: link });
  await screen.findByText('Shop,Order 7,true,900000');
  await go('Friends');
  await press(/^bob.zun/);
  await press('Send');
  // The loose pattern finds the line even with leftovers, and the strict one then demands the name
  // alone.
  expect(await screen.findByText(/^bob.zun/)).toHaveTextContent(/^bob.zun$/);
});

test('the own name that could not be looked up in a tunnel appears after it', async () => {
  // The three functions that stay real let promises and rendering go on while the clock is faked.
  jest.useFakeTimers({ doNotFake: ['setImmediate', 'queueMicrotask', 'nextTick'] });
  jest.spyOn(ilumo, 'findName').mockRejectedValueOnce(new Error('lost'));
  await go('MyProfile');
  await screen.findByText(/^Your Ilumo name could not be looked up/);
  jest.mocked(ilumo.findName).mockResolvedValue(named('own.zun'));
  // The waiting helper advances the fake clock, so up to 25 seconds for a repeated lookup pass
  // without a real delay.
  await screen.findByText(
    'Your Ilumo profile is how friends find you on Zun.',
    {},
    { timeout: 25_000 },
  );
  jest.useRealTimers();
});
