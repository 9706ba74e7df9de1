import { NavigationContainer } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { useState } from 'react';
import { Text } from 'react-native';

import { container } from '@/app/container';
import { linkScreens } from './linkScreens';

const Root = createNativeStackNavigator();
const Home = createNativeStackNavigator();

const Main = () => (
  <Home.Navigator>
    <Home.Screen name="HomeMain">{() => <Text>Balance</Text>}</Home.Screen>
    <Home.Screen name="Send">{() => <Text>Payment</Text>}</Home.Screen>
  </Home.Navigator>
);

function Proposal() {
  const [accounts, setAccounts] = useState(2);
  return <Text onPress={() => setAccounts(accounts - 1)}>{`Connect ${accounts} accounts`}</Text>;
}

test("a link's payment opens beneath a dApp's proposal, which waits for its answer", async () => {
  await render(
    <NavigationContainer ref={container}>
      <Root.Navigator>
        <Root.Screen name="Main">
          {() => (
            <Root.Navigator>
              <Root.Screen name="Home" component={Main} />
            </Root.Navigator>
          )}
        </Root.Screen>
        <Root.Screen name="WalletConnectSessionProposal" component={Proposal} />
        <Root.Screen name="WalletConnectError">{() => <Text>Error</Text>}</Root.Screen>
      </Root.Navigator>
    </NavigationContainer>,
  );
  await act(async () => container.navigate('WalletConnectSessionProposal'));
  await fireEvent.press(screen.getByText('Connect 2 accounts'));
  await act(async () => container.navigate('WalletConnectError', { error: 'Late' }));

  await act(async () => linkScreens.open({ tab: 'Home', screen: 'Send' }));
  expect(container.getRootState()?.routes.map(({ name }) => name)).toEqual([
    'Main',
    'WalletConnectSessionProposal',
  ]);
  expect(screen.getByText('Connect 1 accounts')).toBeVisible();
  await act(async () => container.goBack());
  expect(container.getCurrentRoute()!.name).toBe('Send');
});
