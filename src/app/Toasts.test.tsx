import { act, render } from '@testing-library/react-native';
import { AccessibilityInfo } from 'react-native';
import Toast from 'react-native-toast-message';

import { authStore } from '@/stores/auth/lockState';
import { Toasts } from './Toasts';

test('a toast is not said before the app is unlocked', async () => {
  jest.useFakeTimers();
  const announce = jest.mocked(AccessibilityInfo.announceForAccessibilityWithOptions);
  const setLocked = (isLocked: boolean) =>
    act(async () => {
      authStore.setState({ isLocked });
      jest.advanceTimersByTime(1000);
    });
  await render(<Toasts />);
  await setLocked(true);
  await act(async () => Toast.show({ type: 'success', text1: 'Signed' }));
  await setLocked(true);
  expect(announce).not.toHaveBeenCalled();
  await setLocked(false);
  await act(async () => jest.advanceTimersByTime(1000));
  expect(announce).toHaveBeenCalledWith('Signed', expect.anything());
  jest.useRealTimers();
});
