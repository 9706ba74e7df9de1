import { act, renderHook, waitFor } from '@testing-library/react-native';
import { Alert, AppState, Linking } from 'react-native';

import {
  DEFAULT_NOTIFICATION_PREFERENCES,
  notificationService,
} from '@/services/notifications/notificationService';
import { useNotificationSettings } from './useNotificationSettings';

afterEach(() => {
  jest.restoreAllMocks();
  jest.clearAllMocks();
});

/** The permission was refused earlier, so the phone doesn't ask again. */
async function switchOn() {
  const phone = { allows: false };
  jest.spyOn(notificationService, 'initialize').mockResolvedValue();
  jest.spyOn(notificationService, 'getPreferences').mockResolvedValue(null);
  jest.spyOn(notificationService, 'subscribeAccount').mockResolvedValue(true);
  jest
    .spyOn(notificationService, 'areNotificationsEnabled')
    .mockImplementation(async () => phone.allows);
  jest
    .spyOn(notificationService, 'registerPushToken')
    .mockImplementation(async () => (phone.allows ? 'token' : null));
  const alert = jest.spyOn(Alert, 'alert').mockReturnValue();
  const { result } = await renderHook(() => useNotificationSettings('ADDRESS'));
  await waitFor(() => expect(result.current.status).toBe('ready'));
  await act(async () => result.current.setEnabled(true));
  expect(alert.mock.lastCall![0]).toBe('Permission Required');
  const press = (text: string) =>
    act(async () => alert.mock.lastCall![2]!.find((button) => button.text === text)!.onPress!());
  return { phone, result, press };
}

test.each([true, false])(
  'notifications that were refused are on when the user returns from the settings, if allowed there (%s)',
  async (isAllowed) => {
    const { phone, result, press } = await switchOn();
    const openSettings = jest.spyOn(Linking, 'openSettings').mockResolvedValue();
    const listen = jest.spyOn(AppState, 'addEventListener');
    await press('Open Settings');
    expect(openSettings).toHaveBeenCalledTimes(1);

    phone.allows = isAllowed;
    const [, onChange] = listen.mock.lastCall!;
    await act(async () => onChange('active'));
    await waitFor(() => expect(result.current.isSaving).toBe(false));
    expect(result.current.isEnabled).toBe(isAllowed);
  },
);

test('refused notifications stay off without the settings, and can be switched on again', async () => {
  const { result, press } = await switchOn();
  await press('OK');
  expect(result.current).toMatchObject({ isEnabled: false, isSaving: false });
});

test('preferences that could not be loaded in a tunnel are there after it', async () => {
  jest.useFakeTimers();
  jest.spyOn(console, 'error').mockReturnValue();
  jest.spyOn(notificationService, 'initialize').mockResolvedValue();
  jest.spyOn(notificationService, 'areNotificationsEnabled').mockResolvedValue(true);
  const stored = { ...DEFAULT_NOTIFICATION_PREFERENCES, messages: false };
  const read = jest.spyOn(notificationService, 'getPreferences').mockResolvedValue(stored);
  read.mockRejectedValueOnce(new Error('lost')).mockRejectedValueOnce(new Error('lost'));
  const seen: string[] = [];
  const { result } = await renderHook(() => {
    const settings = useNotificationSettings('ADDRESS');
    if (seen.at(-1) !== settings.status) seen.push(settings.status);
    return settings;
  });
  await waitFor(() => expect(result.current.status).toBe('ready'), { timeout: 50_000 });
  expect(seen).toEqual(['loading', 'failed', 'ready']); // a screen reader would say each change
  expect(result.current).toMatchObject({ isEnabled: true, preferences: stored });
  jest.useRealTimers();
});

test('a late answer does not undo what was changed after an earlier one', async () => {
  jest.useFakeTimers();
  jest.spyOn(console, 'error').mockReturnValue();
  jest.spyOn(notificationService, 'initialize').mockResolvedValue();
  jest.spyOn(notificationService, 'areNotificationsEnabled').mockResolvedValue(true);
  jest.spyOn(notificationService, 'updatePreferences').mockResolvedValue(true);
  const answers: (() => void)[] = [];
  jest
    .spyOn(notificationService, 'getPreferences')
    .mockRejectedValueOnce(new Error('lost'))
    .mockImplementation(
      () => new Promise((resolve) => answers.push(() => resolve(DEFAULT_NOTIFICATION_PREFERENCES))),
    );
  const { result } = await renderHook(() => useNotificationSettings('ADDRESS'));
  await waitFor(() => expect(result.current.status).toBe('failed'));
  const pass = (ms: number) => act(() => jest.advanceTimersByTimeAsync(ms));
  await pass(20_000);
  await pass(1);
  await act(() => result.current.retry());
  await pass(1);
  expect(answers).toHaveLength(2);
  while (result.current.status !== 'ready') await act(async () => answers.shift()!());
  await act(async () => result.current.change({ messages: false }));
  await act(async () => answers.forEach((answer) => answer()));
  expect(result.current.preferences.messages).toBe(false);
  jest.useRealTimers();
});
