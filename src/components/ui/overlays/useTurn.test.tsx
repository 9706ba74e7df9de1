import { act, renderHook } from '@testing-library/react-native';

const { useTurn } = jest.requireActual<typeof import('./useTurn')>('./useTurn');

test('an overlay opens once the one before, which closes in the same drawing, has gone', async () => {
  jest.useFakeTimers();
  const { rerender, result } = await renderHook(
    (wanted: string) => [useTurn(wanted === 'PIN', 600), useTurn(wanted === 'password', 600)],
    { initialProps: 'password' },
  );
  expect(result.current).toEqual([false, true]);

  await rerender('PIN');
  await act(async () => jest.advanceTimersByTime(599));
  expect(result.current).toEqual([false, false]);
  await act(async () => jest.advanceTimersByTime(1));
  expect(result.current).toEqual([true, false]);
  jest.useRealTimers();
});
