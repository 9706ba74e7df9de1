import { createNavigationContainerRef, NavigationContainer } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { act, render } from '@testing-library/react-native';
import { useEffect } from 'react';

import { useCloseScreen } from './useCloseScreen';

const Stack = createNativeStackNavigator();
const container = createNavigationContainerRef<Record<string, undefined>>();
let close: () => void;

function Waiting() {
  const closeThis = useCloseScreen();
  useEffect(() => void (close = closeThis));
  return null;
}

test('a screen that is closed after a while closes no other one, whether it is covered or has been left', async () => {
  await render(
    <NavigationContainer ref={container}>
      <Stack.Navigator>
        {['Main', 'Send'].map((name) => (
          <Stack.Screen key={name} name={name} component={() => null} />
        ))}
        <Stack.Screen name="Waiting" component={Waiting} />
      </Stack.Navigator>
    </NavigationContainer>,
  );
  const open = () => container.getRootState()!.routes.map(({ name }) => name);
  await act(async () => container.navigate('Waiting'));
  await act(async () => container.navigate('Send'));
  for (let i = 0; i < 2; i++) {
    await act(async () => close());
    expect(open()).toEqual(['Main', 'Send']);
  }
});
