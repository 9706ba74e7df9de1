import { act, renderHook } from '@testing-library/react-native';
import { AppState, type AppStateStatus } from 'react-native';

import { acknowledgeOutcome, noteShownOutcome } from '@/services/transactions/send/journal';
import { authStore } from '@/stores/auth/lockState';
import { useOutcomeSeen } from './useOutcomeSeen';

jest.mock('@/services/transactions/send/journal', () => ({
  acknowledgeOutcome: jest.fn(),
  noteShownOutcome: jest.fn(),
}));

const outcome = { status: 'sent', transactionId: 'ID', isConfirmed: true } as const;
let onAppState: (state: AppStateStatus) => void;

beforeEach(() => {
  jest.useFakeTimers();
  jest.mocked(acknowledgeOutcome).mockClear();
  jest.mocked(noteShownOutcome).mockClear();
  AppState.currentState = 'active';
  jest.spyOn(AppState, 'addEventListener').mockImplementation((_, listener) => {
    onAppState = listener as typeof onAppState;
    return { remove() {} };
  });
});
afterEach(() => jest.useRealTimers());

const advance = (ms: number) => act(() => jest.advanceTimersByTimeAsync(ms));

test.each([
  ['the lock', (isAway: boolean) => authStore.setState({ isLocked: isAway })],
  [
    'another app',
    (isAway: boolean) => onAppState((AppState.currentState = isAway ? 'background' : 'active')),
  ],
])('an outcome behind %s was only shown until the user is back', async (_, setAway) => {
  await renderHook(() => useOutcomeSeen(outcome));
  await advance(100);
  await act(async () => setAway(true));
  await advance(60_000);
  expect(noteShownOutcome).toHaveBeenCalledWith(outcome);
  expect(acknowledgeOutcome).not.toHaveBeenCalled();

  await act(async () => setAway(false));
  await advance(2000);
  expect(acknowledgeOutcome).toHaveBeenCalledWith(outcome);
});

test('an outcome counts as seen when the user leaves the screen at once', async () => {
  const { unmount } = await renderHook(() => useOutcomeSeen(outcome));
  await unmount();
  expect(acknowledgeOutcome).toHaveBeenCalledWith(outcome);
});
