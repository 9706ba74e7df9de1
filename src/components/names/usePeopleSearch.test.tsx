/*
 * Runs the hook on fake timers to check three things: which result is shown while a newer search
 * runs, when the typing delay applies, and which failures are repeated. The searches are promises
 * or mocks that the tests settle themselves, so each state in between can be observed.
 */
import { act, renderHook } from '@testing-library/react-native';
import type { Person } from '@/services/friends/people';
import { IlumoApiError } from '@/services/network/names/ilumoApi';
import { RequestFailure } from '@/utils/errors/RequestFailure';
import { deferred } from '~/tests/support/walletFixture';
import { usePeopleSearch } from './usePeopleSearch';

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

test('the found people stay until the next search has ended', async () => {
  const carol = [{ name: 'carol.zun', address: 'C' }];
  // The hook's callback reads this variable at the time of the search, so each new text gets the
  // promise that was assigned last.
  let search = deferred<Person[]>();
  const { result } = await renderHook(() => usePeopleSearch(() => search.promise));
  const type = async (text: string) => {
    // Has to be replaced before the text changes, or the new search would receive the promise that
    // is already resolved.
    search = deferred();
    await act(() => result.current.setText(text));
    // Longer than the typing delay of 400 ms, so the search has started but has no answer yet.
    await act(() => jest.advanceTimersByTimeAsync(1000));
  };

  await type('ca');
  expect(result.current).toMatchObject({ found: undefined, isSearching: true });
  await act(() => search.resolve(carol));
  expect(result.current).toMatchObject({ found: carol, isSearching: false });
  await type('car');
  expect(result.current).toMatchObject({ found: carol, isSearching: true });
  await act(() => search.resolve([]));
  expect(result.current).toMatchObject({ found: [], isSearching: false });
  // Fewer than two characters start no search, so nothing is pending and the old rows go away.
  await type('');
  expect(result.current).toMatchObject({ found: undefined, isSearching: false });
});

test('only typing delays a search, and not the text that a page opens with', async () => {
  const find = jest.fn(async () => []);
  // The first text counts as submitted, so its delay is 0. The space at its end is removed before
  // the search.
  const { result } = await renderHook(() => usePeopleSearch(find, 'carol '));
  await act(() => jest.advanceTimersByTimeAsync(1));
  expect(find).toHaveBeenCalledWith('carol');

  await act(() => result.current.setText('dave'));
  // `dave` differs from the submitted `carol` and has to wait 400 ms, so after 1 ms there is still
  // just the first call.
  await act(() => jest.advanceTimersByTimeAsync(1));
  expect(find).toHaveBeenCalledTimes(1);
});

test('a search that the network has lost is repeated until it succeeds, and one that was refused is not', async () => {
  for (const level of ['warn', 'error'] as const) jest.spyOn(console, level).mockReturnValue();
  const carol = [{ name: 'carol.zun', address: 'C' }];
  const find = jest.fn<Promise<Person[]>, [string]>();
  find.mockRejectedValueOnce(new RequestFailure('noConnection'));
  find.mockRejectedValueOnce(new RequestFailure('timeout')).mockResolvedValueOnce(carol);
  // Collects the state of each render, as a short return to searching between two checks would
  // otherwise go unnoticed.
  const states = new Set<string>();
  const { result } = await renderHook(() => {
    const search = usePeopleSearch(find);
    states.add(`${search.text} ${search.isSearching ? 'searches' : search.hasFailed}`);
    return search;
  });
  const pass = async (seconds: number) => {
    // Goes in steps of one second, each in its own `act`, so that React can render and set new
    // timers before the clock moves on.
    for (; seconds > 0; seconds--) await act(() => jest.advanceTimersByTimeAsync(1000));
  };
  await act(() => result.current.setText('carol'));
  await pass(1);
  expect(result.current.hasFailed).toBe(true);
  // Drops the states from typing and the first search, so that only those during the quiet retry
  // are compared.
  states.clear();
  await pass(21);
  // The first search and one retry, which failed as well.
  expect(find).toHaveBeenCalledTimes(2);
  expect([...states]).toEqual(['carol true']); // or the page would blink, and a screen reader say it each time
  await pass(60);
  expect(result.current).toMatchObject({ hasFailed: false, found: carol });
  expect(find).toHaveBeenCalledTimes(3);

  find.mockRejectedValueOnce(new RequestFailure('timeout')).mockImplementation(async () => {
    await new Promise((resolve) => setTimeout(resolve, 25_000)); // two attempts without an answer, and one with it
    return carol;
  });
  await act(() => result.current.setText('carol.zun'));
  await pass(50);
  expect(result.current).toMatchObject({ hasFailed: false, found: carol });
  // Two more than before: the search that timed out, and one retry. The retry takes 25 seconds,
  // and no other search is started while it runs.
  expect(find).toHaveBeenCalledTimes(5);

  // Not a `RequestFailure`, so the hook doesn't mark the search as lost and sets up no retry.
  find.mockRejectedValue(new IlumoApiError('Bad Request', 400));
  await act(() => result.current.setText('c%'));
  await pass(60);
  expect(result.current.hasFailed).toBe(true);
  // Just one more call, although a whole minute has passed.
  expect(find).toHaveBeenCalledTimes(6);
});
