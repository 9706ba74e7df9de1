import { NavigationContainer } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { act, render } from '@testing-library/react-native';

import { deferred } from '~/tests/support/walletFixture';
import { navigationRef } from '@/app/navigationRef';
import type { RouteParamList } from '@/navigation/routes';
import { fetchText } from '@/platform/http/fetchText';
import { updateService } from '@/platform/updates/updateService';
import { useUpdateStore } from '@/stores/updateStore';
import { watchUpdates } from './watchUpdates';

jest.mock('@/platform/http/fetchText');
jest.mock('@/platform/updates/updateService', () => ({
  updateService: {
    isEnabled: true,
    onChange: jest.fn(),
    reload: jest.fn(),
    pendingId: jest.fn(),
    check: async () => ({ id: 'A' }),
    fetch: jest.fn(),
  },
}));

const service = jest.mocked(updateService);
const Stack = createNativeStackNavigator<RouteParamList>();

test('an update does not restart the app over a form that was opened since the tap, but with the next tap', async () => {
  const text = JSON.stringify({ validUpdates: [{ ids: ['A'] }] });
  jest.mocked(fetchText).mockResolvedValue({ ok: true, status: 200, statusText: '', text });
  await render(
    <NavigationContainer ref={navigationRef}>
      <Stack.Navigator>
        <Stack.Screen name="HomeMain">{() => null}</Stack.Screen>
        <Stack.Screen name="Send">{() => null}</Stack.Screen>
      </Stack.Navigator>
    </NavigationContainer>,
  );
  await watchUpdates();
  const { checkForUpdate, downloadAndInstall } = useUpdateStore.getState();
  await checkForUpdate({ silent: true });
  const download = deferred<{ id: string }>();
  service.fetch.mockReturnValue(download.promise);
  const firstTap = downloadAndInstall();
  await act(async () => navigationRef.navigate('Send'));
  download.resolve({ id: 'A' });
  await firstTap;
  expect(service.reload).not.toHaveBeenCalled();
  expect(useUpdateStore.getState()).toMatchObject({ isUpdateAvailable: true, isDownloaded: true });

  service.pendingId.mockReturnValue('A');
  await downloadAndInstall();
  expect(service.reload).toHaveBeenCalledTimes(1);
});
