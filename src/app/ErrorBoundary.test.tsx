import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { Text } from 'react-native';
import { useUpdateStore } from '@/stores/updateStore';
import { onUncaughtError } from '@/platform/runtime/uncaughtErrors';
import { ErrorBoundary } from './ErrorBoundary';

const press = async (name: string) => fireEvent.press(await screen.findByRole('button', { name }));

test('an error that replaces the whole app offers an update and a retry', async () => {
  for (const level of ['warn', 'error'] as const) jest.spyOn(console, level).mockReturnValue();
  const check = jest.fn().mockResolvedValueOnce(false).mockResolvedValueOnce(true);
  const install = jest.fn(async () => {});
  useUpdateStore.setState({ checkForUpdate: check, downloadAndInstall: install });
  let isBroken = true;
  const Home = () => {
    if (isBroken) throw new Error('No home');
    return <Text>Balances</Text>;
  };
  await render(
    <ErrorBoundary>
      <Home />
    </ErrorBoundary>,
  );
  await screen.findByText('No home');

  await press('No Update Yet: Look Again');
  await press('Install the Update');
  await screen.findByRole('button', { name: 'Not Installed: Look Again' });
  expect(install).toHaveBeenCalledTimes(1);

  isBroken = false;
  await press('Try Again');
  await screen.findByText('Balances');
});

test.each([true, false])(
  'an uncaught error shows the same page, not an empty screen; in development: %s',
  async (isDevelopment) => {
    jest.spyOn(console, 'error').mockReturnValue();
    const endApp = jest.fn();
    ErrorUtils.setGlobalHandler(endApp);
    Object.assign(globalThis, { __DEV__: isDevelopment });
    const { unmount } = await render(
      <ErrorBoundary>
        <ErrorBoundary screen={{}}>
          <Text>Balances</Text>
        </ErrorBoundary>
      </ErrorBoundary>,
    );
    await act(async () => ErrorUtils.getGlobalHandler()(new Error('A timer throws'), true));
    await screen.findByText('A timer throws');
    expect(endApp).toHaveBeenCalledTimes(isDevelopment ? 1 : 0);
    await press('Try Again');
    await screen.findByText('Balances');
    await unmount();
    expect(ErrorUtils.getGlobalHandler()).toBe(endApp);
  },
);

test('an uncaught error is shown in the window that has replaced another one', async () => {
  jest.spyOn(console, 'error').mockReturnValue();
  ErrorUtils.setGlobalHandler(() => {});
  onUncaughtError(() => {}); // the one of `startApp`, for errors before the first window
  const openWindow = () =>
    render(
      <ErrorBoundary>
        <Text>Balances</Text>
      </ErrorBoundary>,
    );
  const old = await openWindow();
  await openWindow();
  await old.unmount();
  await act(async () => ErrorUtils.getGlobalHandler()(new Error('A timer throws'), true));
  await screen.findByText('A timer throws');
});
