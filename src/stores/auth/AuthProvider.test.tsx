import { render, screen } from '@testing-library/react-native';
import { Text } from 'react-native';
import { AuthProvider, useAuth } from './AuthProvider';
import { useIsLocked } from './lockState';

test('components that already show the lock state are not changed while React renders the provider', async () => {
  const error = jest.spyOn(console, 'error').mockReturnValue();
  jest.spyOn(console, 'log').mockReturnValue();
  const LockState = () => <Text>{useIsLocked() ? 'Locked' : 'Open'}</Text>;
  const Start = () => <Text>{useAuth().authState.startCheck}</Text>;
  const app = (isReady: boolean) => (
    <>
      <LockState />
      {isReady && (
        <AuthProvider>
          <Start />
        </AuthProvider>
      )}
    </>
  );
  const { rerender } = await render(app(false));
  await rerender(app(true));
  expect(await screen.findByText('done')).toBeOnTheScreen();
  expect(screen.getByText('Open')).toBeOnTheScreen(); // there is no wallet
  expect(error).not.toHaveBeenCalled();
});
