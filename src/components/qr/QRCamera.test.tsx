import { act, render, screen } from '@testing-library/react-native';
import * as mockReact from 'react';
import { AppState } from 'react-native';

import { QRCamera } from './QRCamera';

const mockPermission = { granted: false, canAskAgain: false };
jest.mock('expo-camera', () => ({
  CameraView: () => null,
  useCameraPermissions: function usePermissions() {
    const [permission, set] = mockReact.useState(mockPermission);
    return [permission, jest.fn(), async () => set({ ...mockPermission })];
  },
}));

test('the camera starts when the user returns after allowing it in the system’s settings', async () => {
  await render(<QRCamera onRead={() => {}} />);
  expect(screen.getByText('Camera Permission Required')).toBeTruthy();
  mockPermission.granted = true;
  await act(async () => {
    for (const [event, listener] of jest.mocked(AppState.addEventListener).mock.calls)
      if (event === 'change') listener('active');
  });
  expect(screen.queryByText('Camera Permission Required')).toBeNull();
});
