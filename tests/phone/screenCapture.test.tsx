import { Platform } from 'react-native';
import { allowScreenCapture, preventScreenCapture } from '@/platform/device/screenCapture';

const { phone } = jest.requireMock('expo-screen-capture/build/ExpoScreenCapture');

test('no picture is taken while any screen holds a secret, not for the app switcher either', async () => {
  const warn = jest.spyOn(console, 'warn');
  await preventScreenCapture('phrase');
  await preventScreenCapture('backup');
  await allowScreenCapture('phrase');
  // On Android the switcher shows nothing of a window that can't be captured
  expect(phone).toEqual({ isCaptured: false, switcherBlur: Platform.OS === 'ios' ? 1 : 0 });
  await allowScreenCapture('backup');
  expect(phone).toEqual({ isCaptured: true, switcherBlur: 0 });
  expect(warn).not.toHaveBeenCalled();
});
