import { act, renderHook } from '@testing-library/react-native';

const { delayNextOverlay, useExclusiveOverlay } =
  jest.requireActual<typeof import('./useExclusiveOverlay')>('./useExclusiveOverlay');

test('an overlay opens only after the closing animation of one that closes in the same render, or of a sheet of the system', async () => {
  jest.useFakeTimers();
  const { rerender, result } = await renderHook(
    (visible: string) => [
      useExclusiveOverlay(visible === 'PIN', 600),
      useExclusiveOverlay(visible === 'password', 600),
    ],
    { initialProps: 'password' },
  );
  expect(result.current).toEqual([false, true]);

  await rerender('PIN');
  await act(async () => jest.advanceTimersByTime(599));
  expect(result.current).toEqual([false, false]);
  await act(async () => jest.advanceTimersByTime(1));
  expect(result.current).toEqual([true, false]);

  await rerender('');
  delayNextOverlay(1_000); // the system closes a sheet of its own
  await rerender('password');
  await act(async () => jest.advanceTimersByTime(999));
  expect(result.current).toEqual([false, false]);
  await act(async () => jest.advanceTimersByTime(1));
  expect(result.current).toEqual([false, true]);
  jest.useRealTimers();
});
