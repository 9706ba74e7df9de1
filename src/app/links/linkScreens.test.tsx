import { NavigationContainer } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { act, render } from '@testing-library/react-native';
import { Text } from 'react-native';

import { navigationRef } from '@/app/navigationRef';
import { useSecretScreen } from '@/components/hooks/useSecretScreen';
import { AppModal } from '@/components/modals/AppModal';
import { Sheet } from '@/components/ui/overlays/Sheet';
import { isTouchBeforeReading } from '@/platform/input/ignoreFirstTouches';
import { linkScreens } from './linkScreens';

jest.mock('@gorhom/bottom-sheet', () => ({ BottomSheetModal: () => null }));

const Root = createNativeStackNavigator();
const Home = createNativeStackNavigator();

const Main = () => (
  <Home.Navigator>
    <Home.Screen name="HomeMain">{() => <Text>Balance</Text>}</Home.Screen>
    <Home.Screen name="Send">{() => <Text>Payment</Text>}</Home.Screen>
    <Home.Screen name="TransactionResult">{() => <Text>Sent</Text>}</Home.Screen>
  </Home.Navigator>
);

function Phrase() {
  useSecretScreen();
  return <Text>25 words</Text>;
}

/** Simple screens instead of the real ones. Includes those that a link must not cover. */
const openApp = () =>
  render(
    <NavigationContainer ref={navigationRef}>
      <Root.Navigator>
        <Root.Screen name="Main">
          {() => (
            <Root.Navigator>
              <Root.Screen name="Home" component={Main} />
            </Root.Navigator>
          )}
        </Root.Screen>
        <Root.Screen name="WalletConnectSessionProposal">{() => <Text>Connect</Text>}</Root.Screen>
        {['QRScanner', 'AppCallConfirm', 'WalletConnectPairing', 'WalletConnectError'].map(
          (name) => (
            <Root.Screen key={name} name={name}>
              {() => <Text>{name}</Text>}
            </Root.Screen>
          ),
        )}
        <Root.Screen name="CreateWallet" component={Phrase} />
        <Root.Screen name="TransactionConfirmation">
          {() => (
            <AppModal>
              <Text>PIN</Text>
            </AppModal>
          )}
        </Root.Screen>
        <Root.Screen name="Receive">
          {() => (
            <Sheet isVisible onClose={() => {}}>
              <Text>Networks</Text>
            </Sheet>
          )}
        </Root.Screen>
      </Root.Navigator>
    </NavigationContainer>,
  );

test.each(['WalletConnectSessionProposal', 'CreateWallet', 'TransactionConfirmation', 'Receive'])(
  "a link's payment waits until %s is closed",
  async (name) => {
    await openApp();
    await act(async () => navigationRef.navigate(name as never));
    const opened = linkScreens
      .whenReady()
      .then(() => linkScreens.open({ tab: 'Home', screen: 'Send' }));
    await act(async () => navigationRef.setParams({}));
    expect(navigationRef.getCurrentRoute()!.name).toBe(name);
    await act(async () => navigationRef.goBack());
    await act(() => opened);
    expect(navigationRef.getCurrentRoute()!.name).toBe('Send');
  },
);

test("a link's payment never changes the form of one that was already made", async () => {
  await openApp();
  const openLink = (recipient: string) =>
    act(async () => linkScreens.open({ tab: 'Home', screen: 'Send', params: { recipient } }));
  await openLink('A');
  await openLink('B');
  await act(async () => navigationRef.navigate('TransactionResult' as never));
  await openLink('C');
  const shown = [navigationRef.getCurrentRoute()];
  for (let i = 0; i < 2; i++) {
    await act(async () => navigationRef.goBack());
    shown.push(navigationRef.getCurrentRoute());
  }
  expect(shown).toMatchObject([
    { name: 'Send', params: { recipient: 'C' } },
    { name: 'TransactionResult' },
    { name: 'Send', params: { recipient: 'B' } },
  ]);
});

test.each(['QRScanner', 'AppCallConfirm'])(
  'after a dApp’s link that comes to nothing, the user is back at %s',
  async (name) => {
    await openApp();
    await act(async () => navigationRef.navigate(name as never));
    await act(async () =>
      linkScreens.open({ screen: 'WalletConnectPairing', params: { uri: '' } }),
    );
    await act(async () =>
      linkScreens.open({ screen: 'WalletConnectError', params: { error: '' } }),
    );
    expect(navigationRef.getCurrentRoute()!.name).toBe('WalletConnectError');
    await act(async () => navigationRef.goBack());
    expect(navigationRef.getCurrentRoute()!.name).toBe(name);
  },
);

test('what a finger was about to touch is not pressed on the screen that a link opens', async () => {
  await openApp();
  const isIgnored = (timestamp: number) =>
    isTouchBeforeReading({ nativeEvent: { timestamp } } as never);
  const now = performance.now();
  expect(isIgnored(now + 1000)).toBe(false);
  await act(async () => linkScreens.open({ screen: 'AppCallConfirm', params: {} as never }));
  expect(isIgnored(now)).toBe(true);
});
