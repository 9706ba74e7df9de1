import { NavigationContainer } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { act, render, screen } from '@testing-library/react-native';

import type { RouteParamList } from '@/navigation/routes';
import * as applications from '@/services/network/node/applications';
import { defaultThemeContext, ThemeContext } from '@/theme/ThemeContext';
import { RequestFailure } from '@/utils/errors/RequestFailure';
import { AppInfoModal } from './AppInfoModal';

const Stack = createNativeStackNavigator<RouteParamList>();

test.each([
  ['the network has not answered', new RequestFailure('noConnection'), 2],
  ['there is no such application', new Error('Application 5 not found'), 1],
])('an application is looked up again only if %s', async (_, failure, count) => {
  jest.useFakeTimers();
  const read = jest.spyOn(applications, 'readApplication').mockReset();
  read.mockRejectedValueOnce(failure).mockResolvedValue({ globalState: new Map() });
  await render(
    <ThemeContext.Provider value={defaultThemeContext}>
      <NavigationContainer>
        <Stack.Navigator>
          <Stack.Screen
            name="AppInfoModal"
            component={AppInfoModal}
            initialParams={{ appId: 5, networkId: 'zun-mainnet', queryParams: {} }}
          />
        </Stack.Navigator>
      </NavigationContainer>
    </ThemeContext.Provider>,
  );
  await screen.findByRole('button', { name: 'Retry' });
  for (let i = 0; i < 45; i++) await act(() => jest.advanceTimersByTimeAsync(1000));
  expect(read).toHaveBeenCalledTimes(count);
  expect(screen.queryByRole('button', { name: 'Retry' }) === null).toBe(count > 1);
});
