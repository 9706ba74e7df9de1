/*
 * Checks the path from typing a name to opening the account it belongs to. The screen runs inside
 * a real navigation stack with an empty target screen, while the name service's answers are
 * replaced, so the result can be read from the navigation state.
 */
import { createNavigationContainerRef, NavigationContainer } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { fireEvent, render, screen } from '@testing-library/react-native';

import { IlumoService } from '@/services/network/names/ilumo';
import { AccountSearchScreen } from './AccountSearchScreen';

jest.mock(
  'react-native-safe-area-context',
  () => jest.requireActual('react-native-safe-area-context/jest/mock').default,
);

const Stack = createNativeStackNavigator();
/**
 * The target only has to exist as a route; its content plays no part in the test.
 */
const Nothing = () => null;
const bob = {
  name: 'bob.zun',
  address: 'DUT3E3EOVHO4JKZGUYA4BDN47IVEPGB6RFMJBNVAHCQY4R3KJUI2O3NAZY',
};

test('a found account opens its information', async () => {
  // Spying on the prototype reaches the service instance wherever the code under test obtains it,
  // as long as the instance does not define the method itself.
  jest.spyOn(IlumoService.prototype, 'searchNames').mockResolvedValue([bob]);
  jest.spyOn(IlumoService.prototype, 'getAddress').mockResolvedValue(bob);
  const navigation = createNavigationContainerRef();
  await render(
    <NavigationContainer ref={navigation}>
      <Stack.Navigator>
        <Stack.Screen name="AccountSearch" component={AccountSearchScreen} />
        <Stack.Screen name="AccountInfo" component={Nothing} />
      </Stack.Navigator>
    </NavigationContainer>,
  );
  // The text must come first, because the Search button is disabled while the field is blank.
  await fireEvent.changeText(screen.getByPlaceholderText('Address or Ilumo name'), 'bob');
  await fireEvent.press(screen.getByRole('button', { name: 'Search' }));
  // The results arrive asynchronously, so findByRole waits for the row. The pattern matches only
  // the start of the label, which leaves room for further text after the name.
  await fireEvent.press(await screen.findByRole('button', { name: /^bob\.zun/ }));
  // A partial match is enough, because a route object also carries a generated key.
  expect(navigation.getCurrentRoute()).toMatchObject({
    name: 'AccountInfo',
    params: { address: bob.address },
  });
});
