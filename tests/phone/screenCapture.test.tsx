import { Platform } from 'react-native';
import { allowScreenCapture, preventScreenCapture } from '@/platform/device/screenCapture';

const { phone } = jest.requireMock('expo-screen-capture/build/ExpoScreenCapture');

test('screenshots and the app switcher are blocked until all owners allow them', async () => {
  const warn = jest.spyOn(console, 'warn');
  await preventScreenCapture('phrase');
  await preventScreenCapture('backup');
  await allowScreenCapture('phrase');
  // On Android this also hides the app in the app switcher
  expect(phone).toEqual({ isCaptured: false, switcherBlur: Platform.OS === 'ios' ? 1 : 0 });
  await allowScreenCapture('backup');
  expect(phone).toEqual({ isCaptured: true, switcherBlur: 0 });
  expect(warn).not.toHaveBeenCalled();
});
