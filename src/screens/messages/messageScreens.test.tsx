import { NavigationContainer } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import { SafeAreaProvider } from 'react-native-safe-area-context';

import { person } from '~/devnet/people';
import { createWatchWallet, deferred } from '~/tests/support/walletFixture';
import type { RouteParamList } from '@/navigation/routes';
import { showDialog } from '@/platform/dialogs/dialogs';
import {
  clearCachedKey,
  deriveMessagingKeyPairFromSecret,
} from '@/services/keyStore/messagingKeys';
import * as abilities from '@/services/messaging/ability';
import * as registry from '@/services/messaging/keyRegistry';
import { MessagingService } from '@/services/messaging/MessagingService';
import { AuthenticationRequiredError } from '@/services/model/errors';
import { IlumoService } from '@/services/network/names/ilumo';
import * as signers from '@/services/secure/signers';
import { authStore } from '@/stores/auth/lockState';
import { useExperimentalStore } from '@/stores/experimentalStore';
import { useFriendsStore } from '@/stores/friendsStore';
import { useMessagesStore } from '@/stores/messagesStore';
import { useWalletStore } from '@/stores/walletStore';
import { defaultThemeContext, ThemeContext } from '@/theme/ThemeContext';
import * as dateFormat from '@/utils/dateFormat';
import { ChatScreen } from './chat/ChatScreen';
import { MessagesInboxScreen } from './inbox/MessagesInboxScreen';
import * as threadTexts from './inbox/threadTexts';
import { NewMessageScreen } from './newMessage/NewMessageScreen';

jest.mock('@gorhom/bottom-sheet', () => jest.requireActual('@gorhom/bottom-sheet/mock'));
jest.mock('@/platform/dialogs/dialogs', () => ({ showDialog: jest.fn() }));
jest.mock('@/platform/push/pushService', () => ({ pushService: { onReceived: () => () => {} } }));
jest.mock('@/stores/auth/AuthProvider', () => ({
  useAuth: () => ({ authState: { biometricEnabled: true } }),
}));

const Stack = createNativeStackNavigator<RouteParamList>();
const phone = {
  frame: { x: 0, y: 0, width: 390, height: 844 },
  insets: { top: 47, left: 0, right: 0, bottom: 34 },
};
const friendAddress = 'DUT3E3EOVHO4JKZGUYA4BDN47IVEPGB6RFMJBNVAHCQY4R3KJUI2O3NAZY';
const received = { direction: 'received', status: 'confirmed', fee: 1000, timestamp: 1 } as const;
const service = MessagingService.getInstance();
let owner: string;

beforeEach(async () => {
  jest.restoreAllMocks();
  jest.mocked(showDialog).mockClear();
  for (const level of ['log', 'warn', 'error'] as const)
    jest.spyOn(console, level).mockReturnValue();
  jest.spyOn(IlumoService.prototype, 'getNames').mockResolvedValue(new Map());
  jest
    .spyOn(service, 'deriveMessagingKeyPair')
    .mockRejectedValue(new AuthenticationRequiredError());
  owner = (await createWatchWallet(1)).accounts[0]!.address;
  useExperimentalStore.setState({ messagingEnabled: true });
  useFriendsStore.setState(useFriendsStore.getInitialState(), true);
  authStore.setState({ isLocked: false });
});
afterEach(() => void jest.useRealTimers());

const open = (route: keyof RouteParamList) =>
  render(
    <ThemeContext.Provider value={defaultThemeContext}>
      <SafeAreaProvider initialMetrics={phone}>
        <GestureHandlerRootView>
          <NavigationContainer>
            <Stack.Navigator initialRouteName={route} screenOptions={{ headerShown: false }}>
              <Stack.Screen name="MessagesInbox" component={MessagesInboxScreen} />
              <Stack.Screen name="NewMessage" component={NewMessageScreen} />
              <Stack.Screen name="Chat" component={ChatScreen} initialParams={{ friendAddress }} />
            </Stack.Navigator>
          </NavigationContainer>
        </GestureHandlerRootView>
      </SafeAreaProvider>
    </ThemeContext.Provider>,
  );

function enableMessagingForAll() {
  const ability = { canRead: true, canWrite: true, isLedger: false };
  jest.spyOn(abilities, 'findMessagingAbility').mockResolvedValue(ability);
  jest.spyOn(service, 'isKeyRegistered').mockResolvedValue(true);
  jest
    .spyOn(registry, 'findMessagingKey')
    .mockResolvedValue({} as registry.MessagingKeyRegistration);
}

test.each([
  ['ledger', 'MessagesInbox', 'Ledger Not Supported'],
  ['remote', 'MessagesInbox', abilities.NO_OWN_KEY],
  ['phone', 'MessagesInbox', abilities.NO_OWN_KEY],
  ['phone', 'Chat', abilities.NO_OWN_KEY],
] as const)(
  'for an account without its own key, whose signer’s key is on %s, %s explains why messaging is unavailable',
  async (keyLocation, route, text) => {
    jest.spyOn(signers, 'findSigner').mockResolvedValue({ keyLocation } as signers.Signer);
    jest.spyOn(service, 'isKeyRegistered').mockResolvedValue(false);
    jest
      .spyOn(registry, 'findMessagingKey')
      .mockResolvedValue({} as registry.MessagingKeyRegistration);
    await open(route);
    expect(await screen.findByText(text)).toBeOnTheScreen();
    expect(screen.queryByRole('button', { name: /^Enable/ })).toBeNull();
  },
);

test('the screen for a new message reports that messaging is not enabled', async () => {
  enableMessagingForAll();
  jest.spyOn(service, 'isKeyRegistered').mockResolvedValue(false);
  await open('NewMessage');
  await waitFor(() =>
    expect(jest.mocked(showDialog).mock.lastCall?.[0]).toBe('Messaging Not Enabled'),
  );
});

test('failed requests are not treated as "no results" or "not registered"', async () => {
  enableMessagingForAll();
  jest.spyOn(service, 'isKeyRegistered').mockRejectedValue(new Error('offline'));
  jest.spyOn(IlumoService.prototype, 'findNames').mockRejectedValue(new Error('offline'));
  await open('NewMessage');
  await fireEvent.changeText(screen.getByLabelText('Address or Ilumo name'), 'carol');
  expect(await screen.findByText(/^The search could not be made/)).toBeOnTheScreen();
  expect(showDialog).not.toHaveBeenCalled();
});

test('a friend can be written to once the network tells their key', async () => {
  jest.useFakeTimers({ doNotFake: ['setImmediate', 'queueMicrotask', 'nextTick'] });
  enableMessagingForAll();
  jest.mocked(registry.findMessagingKey).mockRejectedValueOnce(new Error('offline'));
  await open('Chat');
  await screen.findByText(/^The messaging key of .* could not be loaded/);
  await waitFor(() => expect(field()).toBeEnabled(), { timeout: 25_000 });
});

test.each([true, false])(
  'after a tunnel the messaging status loads by itself, unless that would ask for the PIN (key held: %s)',
  async (isHeld) => {
    jest.useFakeTimers({ doNotFake: ['setImmediate', 'queueMicrotask', 'nextTick'] });
    enableMessagingForAll();
    if (isHeld) deriveMessagingKeyPairFromSecret(person('ann').secretKey, owner);
    const check = jest.mocked(service.isKeyRegistered).mockRejectedValueOnce(new Error('offline'));
    await open('MessagesInbox');
    await screen.findByText(/^Your messaging status could not be loaded/);
    for (let i = 0; i < 25; i++) await act(() => jest.advanceTimersByTimeAsync(1000));
    expect(check.mock.calls.length > 1).toBe(isHeld);
    expect(screen.queryByText(/^Your messaging status/) === null).toBe(isHeld);
    clearCachedKey();
  },
);

test('on a slow network, the messages are loaded although a later answer is lost', async () => {
  jest.useFakeTimers({ doNotFake: ['setImmediate', 'queueMicrotask', 'nextTick'] });
  enableMessagingForAll();
  deriveMessagingKeyPairFromSecret(person('ann').secretKey, owner);
  const offline = new Error('offline');
  const slow = deferred<boolean>();
  const check = jest.mocked(service.isKeyRegistered).mockRejectedValueOnce(offline);
  check.mockReturnValueOnce(slow.promise).mockRejectedValueOnce(offline);
  await open('MessagesInbox');
  await screen.findByText(/^Your messaging status could not be loaded/);
  for (let i = 0; i < 45; i++) await act(() => jest.advanceTimersByTimeAsync(1000));
  await act(async () => slow.resolve(true));
  for (let i = 0; i < 45; i++) await act(() => jest.advanceTimersByTimeAsync(1000));
  expect(screen.queryByText('Loading messages...')).toBeNull();
  clearCachedKey();
});

test('a search finds no conversations only after they have been loaded', async () => {
  enableMessagingForAll();
  const message = { ...received, id: 'A', threadId: friendAddress, content: 'Kept' };
  await useMessagesStore.getState().addMessage(owner, message);
  const keys = deferred<never>();
  jest.spyOn(service, 'deriveMessagingKeyPair').mockReturnValue(keys.promise);
  await open('MessagesInbox');
  await fireEvent.changeText(await screen.findByLabelText('Search conversations'), 'carol');
  expect(await screen.findByText('Loading messages...')).toBeOnTheScreen();
  await act(async () => keys.reject(new AuthenticationRequiredError()));
  expect(await screen.findByText('No conversations found')).toBeOnTheScreen();
});

test('while the app is locked, the inbox neither loads nor polls', async () => {
  enableMessagingForAll();
  const message = { ...received, id: 'A', threadId: friendAddress, content: 'Kept' };
  await useMessagesStore.getState().addMessage(owner, message);
  authStore.setState({ isLocked: true });
  await open('MessagesInbox');
  expect(abilities.findMessagingAbility).not.toHaveBeenCalled();

  await act(() => authStore.setState({ isLocked: false }));
  expect(await screen.findByText('Authenticate to read new messages.')).toBeOnTheScreen();
  expect(screen.getByText('“Kept”')).toBeOnTheScreen();
  expect(useMessagesStore.getState().pollingInterval).toBeDefined();
  await act(() => authStore.setState({ isLocked: true }));
  expect(useMessagesStore.getState().pollingInterval).toBeUndefined();
});

test('an open inbox tells how old a message is by now, and only its row renders again', async () => {
  enableMessagingForAll();
  jest.useFakeTimers({
    doNotFake: ['setImmediate', 'queueMicrotask', 'nextTick'],
    now: 7 * 86_400_000,
  });
  const message = { ...received, id: 'A', threadId: friendAddress, content: 'New' };
  const older = { ...received, id: 'B', threadId: person('carol').address, content: 'Old' };
  const { addMessage } = useMessagesStore.getState();
  await addMessage(owner, { ...message, timestamp: Date.now() });
  await addMessage(owner, { ...older, timestamp: Date.now() - 86_400_000 });
  await open('MessagesInbox');
  expect(await screen.findByText('Now')).toBeOnTheScreen();
  await screen.findByText('Authenticate to read new messages.');

  const rendered = jest.spyOn(threadTexts, 'preview');
  const aMinuteLater = () =>
    act(() => {
      jest.setSystemTime(Date.now() + 60_000);
      jest.advanceTimersByTime(20_000);
    });
  await aMinuteLater();
  expect(screen.getByText('1m')).toBeOnTheScreen();
  expect(new Set(rendered.mock.calls.map(([thread]) => thread.friendAddress))).toEqual(
    new Set([friendAddress]),
  );

  await act(() => authStore.setState({ isLocked: true }));
  await aMinuteLater();
  expect(screen.getByText('1m')).toBeOnTheScreen();
  await act(() => authStore.setState({ isLocked: false }));
  expect(screen.getByText('2m')).toBeOnTheScreen();
});

test('a chat that was opened without the inbox keeps a failed message, and shows the reason', async () => {
  enableMessagingForAll();
  jest.spyOn(service, 'sendMessage').mockRejectedValue(new Error('No coins'));
  await open('Chat');
  await screen.findByText('Authenticate to read new messages.');
  expect(screen.queryByText('No messages yet')).toBeNull(); // unknown, as nothing was loaded
  await fireEvent.changeText(screen.getByLabelText('Message'), ' Hello ');
  await fireEvent.press(screen.getByRole('button', { name: 'Send message' }));
  expect(await screen.findByRole('button', { name: 'Retry' })).toBeOnTheScreen();
  expect(screen.getByText('Hello')).toBeOnTheScreen();
  await waitFor(() => expect(showDialog).toHaveBeenCalledWith('Message Failed', 'No coins'));
});

test('after a journey, an open chat shows the times of the new place', async () => {
  enableMessagingForAll();
  const { addMessage, showAccount } = useMessagesStore.getState();
  await showAccount(owner);
  await addMessage(owner, { ...received, id: '1', threadId: friendAddress, content: 'Hi' });
  const format = jest.spyOn(dateFormat, 'getDateFormat');
  const travel = (time: string) => format.mockReturnValue({ format: () => time } as never);
  travel('10:00');
  await open('Chat');
  await screen.findByText('10:00');
  await act(() => authStore.setState({ isLocked: true }));
  travel('16:00');
  await act(() => authStore.setState({ isLocked: false }));
  expect(screen.getByText('16:00')).toBeOnTheScreen();
});

test('a message that another address has sent too is shown as a possible copy at once, also without the inbox', async () => {
  enableMessagingForAll();
  const pair = deriveMessagingKeyPairFromSecret(person('ann').secretKey, owner);
  jest.mocked(service.deriveMessagingKeyPair).mockResolvedValue(pair);
  const message = { ...received, content: 'Send it to this address', ephemeralKey: 'key' };
  const original = { ...message, id: '1', threadId: person('carol').address, confirmedRound: 1 };
  const copy = { ...message, id: '2', threadId: friendAddress, confirmedRound: 1 };
  jest.spyOn(service, 'fetchMessages').mockResolvedValue({ messages: [copy], sent: [] });
  const all = { messages: [original, copy], sent: [] };
  jest.spyOn(service, 'fetchAllConversations').mockResolvedValue(all);
  await open('Chat');
  expect(await screen.findByText(/^Perhaps a copy/)).toBeOnTheScreen();
  clearCachedKey();
});

test('a double tap sends a message once', async () => {
  enableMessagingForAll();
  const sendMessage = jest.spyOn(service, 'sendMessage').mockRejectedValue(new Error('No coins'));
  await open('Chat');
  await screen.findByText('Authenticate to read new messages.');
  await fireEvent.changeText(screen.getByLabelText('Message'), 'Hello');
  const button = screen.getByRole('button', { name: 'Send message' });
  // A busy phone handles both taps before it renders again
  await act(async () => {
    void fireEvent.press(button);
    void fireEvent.press(button);
  });
  await screen.findByRole('button', { name: 'Retry' });
  expect(screen.getAllByText('Hello')).toHaveLength(1);
  expect(sendMessage).toHaveBeenCalledTimes(1);
});

const field = () => screen.getByLabelText('Message');

test('each account has its own draft, and the chat shows which account is sending', async () => {
  enableMessagingForAll();
  const { accounts } = await createWatchWallet(2);
  const writeAs = (index: number) =>
    act(async () => void useWalletStore.getState().setActiveAccount(accounts[index]!.id));
  await open('Chat');
  await waitFor(() => expect(field()).toBeEnabled());
  await fireEvent.changeText(field(), 'From the first');
  await writeAs(1);
  expect(await screen.findByText(/from Account 2$/)).toBeOnTheScreen();
  expect(field()).toHaveProp('value', '');
  await writeAs(0);
  await waitFor(() => expect(field()).toHaveProp('value', 'From the first'));
});

test('if a friend’s name has moved, the user must choose an address before writing', async () => {
  enableMessagingForAll();
  const movedTo = person('carol').address;
  const findAddress = jest.spyOn(IlumoService.prototype, 'findAddress');
  findAddress.mockResolvedValueOnce({ name: 'bob.zun', address: friendAddress });
  await useFriendsStore.getState().addFriend('bob.zun');
  findAddress.mockResolvedValue({ name: 'bob.zun', address: movedTo });
  await open('Chat');
  expect(await screen.findByText(/^bob.zun belongs to 36E677/)).toBeOnTheScreen();
  expect(screen.queryByText('bob.zun')).toBeNull();
  expect(field()).toBeDisabled();
  await fireEvent.press(screen.getByRole('button', { name: 'Write to DUT3E3...NAZY' }));
  expect(field()).toBeEnabled();
});

test('after a tunnel, too, nobody writes to an address that a friend’s name has left', async () => {
  jest.useFakeTimers({ doNotFake: ['setImmediate', 'queueMicrotask', 'nextTick'] });
  enableMessagingForAll();
  const findAddress = jest.spyOn(IlumoService.prototype, 'findAddress');
  findAddress.mockResolvedValueOnce({ name: 'bob.zun', address: friendAddress });
  await useFriendsStore.getState().addFriend('bob.zun');
  const offline = new Error('offline');
  jest.mocked(registry.findMessagingKey).mockRejectedValueOnce(offline);
  findAddress.mockRejectedValueOnce(offline);
  findAddress.mockResolvedValue({ name: 'bob.zun', address: person('carol').address });
  await open('Chat');
  await screen.findByText(/^The messaging key of .* could not be loaded/);
  await screen.findByText(/^bob.zun belongs to 36E677/, {}, { timeout: 25_000 });
  expect(field()).toBeDisabled();
});

test('a friend with two names can be written to while one of them is still theirs', async () => {
  enableMessagingForAll();
  const { addFriend } = useFriendsStore.getState();
  const owners: Record<string, string> = { 'ann.zun': friendAddress, 'annie.zun': friendAddress };
  jest
    .spyOn(IlumoService.prototype, 'findAddress')
    .mockImplementation(async (name) => ({ name, address: owners[name]! }));
  for (const name of Object.keys(owners)) await addFriend(name);
  owners['ann.zun'] = person('carol').address;
  const { unmount } = await open('Chat');
  await waitFor(() => expect(field()).toBeEnabled());
  expect(screen.getByText('annie.zun')).toBeOnTheScreen();
  expect(screen.queryByText(/belongs to/)).toBeNull();
  await unmount();
  owners['annie.zun'] = person('carol').address;
  await open('Chat');
  expect(await screen.findByText(/^ann.zun belongs to 36E677/)).toBeOnTheScreen();
  expect(field()).toBeDisabled();
});

test('a message that arrives while older ones are being read stays unread, and a button leads to it', async () => {
  enableMessagingForAll();
  const receive = (id: string) =>
    useMessagesStore.getState().addMessage(owner, {
      id,
      threadId: friendAddress,
      content: id,
      direction: 'received',
      status: 'confirmed',
      fee: 1000,
      timestamp: Date.now(),
    });
  const unread = () => useMessagesStore.getState().threads.get(friendAddress)!.unreadCount;
  const scrollTo = (y: number) =>
    fireEvent.scroll(screen.getByLabelText('Conversation'), {
      nativeEvent: {
        contentOffset: { x: 0, y },
        contentSize: { width: 390, height: 3000 },
        layoutMeasurement: { width: 390, height: 600 },
      },
    });
  await receive('Seen');
  await open('Chat');
  await screen.findByText('Seen');
  await waitFor(() => expect(unread()).toBe(0));
  await scrollTo(900);
  await act(() => receive('Not seen'));
  expect(await screen.findByRole('button', { name: 'New Message' })).toBeOnTheScreen();
  expect(unread()).toBe(1);
  await scrollTo(0);
  await waitFor(() => expect(unread()).toBe(0));
  expect(screen.queryByRole('button', { name: 'New Message' })).toBeNull();
});
