import { createNavigationContainerRef, NavigationContainer } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import type { modelsv2 } from 'algosdk';

import { AccountInfoScreen } from '@/screens/accountInfo/AccountInfoScreen';
import { LodanApiService } from '@/services/network/api/lodan';
import { NetworkService } from '@/services/network/NetworkService';
import { IlumoService } from '@/services/network/names/ilumo';
import { AccountSearchScreen } from '@/screens/friends/search/AccountSearchScreen';

const Stack = createNativeStackNavigator();
const bob = {
  name: 'bob.zun',
  address: 'DUT3E3EOVHO4JKZGUYA4BDN47IVEPGB6RFMJBNVAHCQY4R3KJUI2O3NAZY',
};

test('a found account opens its profile, from which the own account can be opened', async () => {
  jest.spyOn(IlumoService.prototype, 'findNames').mockResolvedValue([bob]);
  jest.spyOn(IlumoService.prototype, 'getAddress').mockResolvedValue(bob);
  const profile = { ...bob, bio: 'Builds boats' };
  jest
    .spyOn(IlumoService.prototype, 'getNames')
    .mockResolvedValue(new Map([[bob.address, profile]]));
  jest.spyOn(LodanApiService.prototype, 'getAccountInfo').mockResolvedValue({});
  const getAccountInfo = jest
    .spyOn(NetworkService.prototype, 'getAccountInfo')
    .mockRejectedValue(new Error('account does not exist'));
  await render(
    <NavigationContainer>
      <Stack.Navigator>
        <Stack.Screen name="AccountSearch" component={AccountSearchScreen} />
        <Stack.Screen name="AccountInfo" component={AccountInfoScreen} />
      </Stack.Navigator>
    </NavigationContainer>,
  );
  await fireEvent.changeText(screen.getByPlaceholderText('Address or Ilumo name'), 'bob');
  await fireEvent.press(screen.getByRole('button', { name: 'Search' }));
  await fireEvent.press(await screen.findByRole('button', { name: /^bob\.zun/ }));
  for (const text of ['“Builds boats”', 'Unable to determine']) await screen.findByText(text);
  expect(screen.getAllByText('Offline')).toHaveLength(2);
  expect(getAccountInfo.mock.lastCall![0]).toBe(bob.address);

  await fireEvent.press(screen.getByRole('button', { name: 'My account' }));
  await screen.findByText('No account found');
});

test('a profile whose networks did not answer is complete once they do', async () => {
  jest.useFakeTimers({ doNotFake: ['setImmediate', 'queueMicrotask', 'nextTick'] });
  const read = jest.spyOn(NetworkService.prototype, 'getAccountInfo');
  read.mockRejectedValue(new Error('No connection'));
  await render(
    <NavigationContainer>
      <Stack.Navigator>
        <Stack.Screen
          name="AccountInfo"
          component={AccountInfoScreen}
          initialParams={{ address: bob.address }}
        />
      </Stack.Navigator>
    </NavigationContainer>,
  );
  await screen.findByText('The networks did not answer.');
  read.mockRejectedValue(new Error('account does not exist'));
  await screen.findByText('Consensus Participation', {}, { timeout: 25_000 });
  jest.useRealTimers();
});

test('the consensus status is read again after another screen and while the page is open', async () => {
  jest.useFakeTimers({ doNotFake: ['setImmediate', 'queueMicrotask', 'nextTick'] });
  const navigation = createNavigationContainerRef<Record<string, object | undefined>>();
  const read = jest.spyOn(NetworkService.prototype, 'getAccountInfo');
  const answer = (status: string) => read.mockResolvedValue({ status } as modelsv2.Account);
  const online = 'Online (Participating)';
  answer('Offline');
  await render(
    <NavigationContainer ref={navigation}>
      <Stack.Navigator>
        <Stack.Screen
          name="AccountInfo"
          component={AccountInfoScreen}
          initialParams={{ address: bob.address }}
        />
        <Stack.Screen name="KeyRegistration">{() => null}</Stack.Screen>
      </Stack.Navigator>
    </NavigationContainer>,
  );
  expect(await screen.findAllByText('Offline')).toHaveLength(2);

  await act(async () => navigation.navigate('KeyRegistration'));
  answer('Online');
  await act(async () => navigation.goBack());
  expect(await screen.findAllByText(online)).toHaveLength(2);

  answer('Offline'); // suspended
  expect(await screen.findAllByText('Offline', {}, { timeout: 25_000 })).toHaveLength(2);
  expect(screen.queryByText(/^Status at/)).toBeNull();

  read.mockRejectedValue(new Error('No connection'));
  expect(
    await screen.findAllByText(/^Status at .*: Offline$/, {}, { timeout: 25_000 }),
  ).toHaveLength(2);
  answer('Online');
  expect(await screen.findAllByText(`Status: ${online}`, {}, { timeout: 25_000 })).toHaveLength(2);
  jest.useRealTimers();
});
