import { NavigationContainer, createNavigationContainerRef } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { Alert, Text } from 'react-native';

import { files } from '@/platform/files/files';
import { BackupService } from '@/services/backup/BackupService';
import { BackupReady } from './BackupReady';

const Stack = createNativeStackNavigator();
const navigation = createNavigationContainerRef<Record<string, undefined>>();
const alert = jest.spyOn(Alert, 'alert').mockReturnValue();
const backup = {
  filename: 'a.zunbackup',
  fileUri: 'file:///a.zunbackup',
  fileContent: '{}',
  size: 2,
  accountCount: 1,
  createdAt: '',
};

const answer = (text: string) =>
  act(async () => alert.mock.lastCall![2]!.find((button) => button.text === text)!.onPress?.());
const share = () => fireEvent.press(screen.getByRole('button', { name: /^Share to Cloud/ }));

beforeEach(async () => {
  alert.mockClear();
  await render(
    <NavigationContainer ref={navigation}>
      <Stack.Navigator screenOptions={{ headerShown: false }}>
        <Stack.Screen name="Settings">{() => <Text>Settings</Text>}</Stack.Screen>
        <Stack.Screen name="Backup">{() => <BackupReady backup={backup} />}</Stack.Screen>
      </Stack.Navigator>
    </NavigationContainer>,
  );
  await act(async () => navigation.navigate('Backup'));
  await screen.findByText('Backup Created');
});

test.each(['goBack', 'popToTop'])('asks before it discards an unsaved backup: %s', async (way) => {
  await act(async () => navigation.dispatch({ type: way === 'goBack' ? 'GO_BACK' : 'POP_TO_TOP' }));
  expect(alert.mock.lastCall![0]).toBe('Backup Not Saved');
  expect(navigation.getCurrentRoute()!.name).toBe('Backup');
  await answer('Discard Backup');
  expect(navigation.getCurrentRoute()!.name).toBe('Settings');
});

test('asks the user whether the backup was saved if the phone does not report it', async () => {
  const sharing = jest.spyOn(BackupService, 'shareBackup').mockResolvedValue(undefined);
  await share();
  await waitFor(() => expect(alert.mock.lastCall?.[0]).toBe('Is Your Backup Saved?'));
  await answer('Not Yet');
  expect(screen.getByText('Backup Created')).toBeOnTheScreen();

  sharing.mockResolvedValue(false);
  alert.mockClear();
  await share();
  expect(alert).not.toHaveBeenCalled();
  expect(screen.getByText('Backup Created')).toBeOnTheScreen();

  sharing.mockResolvedValue(undefined);
  await share();
  await waitFor(() => expect(alert).toHaveBeenCalled());
  await answer('Yes, It Is');
  expect(screen.getByText('Backup Saved!')).toBeOnTheScreen();
  await act(async () => navigation.goBack());
  expect(navigation.getCurrentRoute()!.name).toBe('Settings');
});

test('a double tap on "Save to Device" opens the folder picker once, as phones take a moment to show it', async () => {
  const save = jest.spyOn(files, 'save').mockReturnValue(new Promise(() => {}));
  const button = screen.getByRole('button', { name: /^Save to Device/ });
  await act(async () => {
    void fireEvent.press(button);
    void fireEvent.press(button);
  });
  expect(save).toHaveBeenCalledTimes(1);
});
