import { NavigationContainer } from '@react-navigation/native';
import { act, render, screen } from '@testing-library/react-native';
import { AppState } from 'react-native';

import { writeClaimCount } from '@/services/claims/claimStorage';
import * as claims from '@/services/claims/allowances';
import type { ClaimableItem } from '@/services/claims/claimableItem';
import { authStore } from '@/stores/auth/lockState';
import { defaultThemeContext, ThemeContext } from '@/theme/ThemeContext';
import { Claims } from './Claims';

jest.mock('@/services/claims/allowances');

const item = { id: '1', approval: { transactionId: 'A' } } as ClaimableItem;
const onReady = jest.fn();
const open = (address: string) =>
  render(
    <ThemeContext.Provider value={defaultThemeContext}>
      <NavigationContainer>
        <Claims address={address} isRefreshing={false} onReady={onReady} />
      </NavigationContainer>
    </ThemeContext.Provider>,
  );

afterEach(() => {
  jest.useRealTimers();
  onReady.mockClear();
});

test('the banner appears once the service is available again', async () => {
  jest.useFakeTimers();
  jest.spyOn(console, 'error').mockReturnValue();
  jest.mocked(claims.readApprovals).mockRejectedValueOnce(new Error('503')).mockResolvedValue([]);
  jest.mocked(claims.describeApprovals).mockResolvedValue([item]);
  await open('ALICE');
  expect(screen.queryByText(/to claim/)).toBeNull();
  await act(() => jest.advanceTimersByTimeAsync(5000));
  expect(await screen.findByText('You have 1 token to claim')).toBeOnTheScreen();
});

test('the banner shows the count of the last start until the current one has loaded', async () => {
  await writeClaimCount('BOB', 4);
  let respond = (_items: ClaimableItem[]) => {};
  jest.mocked(claims.readApprovals).mockResolvedValue([]);
  jest
    .mocked(claims.describeApprovals)
    .mockImplementation(() => new Promise((resolve) => (respond = resolve)));
  await open('BOB');
  expect(await screen.findByText('You have 4 tokens to claim')).toBeOnTheScreen();
  await act(async () => respond([item]));
  expect(await screen.findByText('You have 1 token to claim')).toBeOnTheScreen();
});

test('the asset list of a new account waits for the first count, but not for long', async () => {
  jest.useFakeTimers();
  jest.mocked(claims.readApprovals).mockResolvedValue([]);
  jest.mocked(claims.describeApprovals).mockReturnValue(new Promise(() => {}));
  await open('CAROL');
  await act(() => jest.advanceTimersByTimeAsync(1000));
  expect(onReady).not.toHaveBeenCalled();
  await act(() => jest.advanceTimersByTimeAsync(3000));
  expect(onReady).toHaveBeenCalledTimes(1);
});

test('a first claim is found behind the lock screen, before its banner could move the asset list', async () => {
  await writeClaimCount('DAVE', 0);
  jest.mocked(claims.readApprovals).mockResolvedValue([]);
  jest.mocked(claims.describeApprovals).mockResolvedValue([item]);
  authStore.setState({ isLocked: true });
  await open('DAVE');
  expect(await screen.findByText('You have 1 token to claim')).toBeOnTheScreen();
  await act(() => authStore.setState({ isLocked: false }));
});

test('claims are loaded again when the user returns to the app, but not once more when it is unlocked', async () => {
  const load = jest.mocked(claims.readApprovals).mockClear().mockResolvedValue([]);
  jest.mocked(claims.describeApprovals).mockResolvedValue([item]);
  await open('ERIN');
  expect(await screen.findByText('You have 1 token to claim')).toBeOnTheScreen();
  const { mock } = jest.mocked(AppState.addEventListener);
  for (const state of ['background', 'active'] as const) {
    AppState.currentState = state;
    await act(async () => mock.calls.forEach(([, listener]) => listener(state)));
    await act(() => authStore.setState({ isLocked: state === 'background' }));
  }
  expect(load).toHaveBeenCalledTimes(2);
});
