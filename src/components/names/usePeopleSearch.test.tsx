import { act, renderHook } from '@testing-library/react-native';
import type { Person } from '@/services/friends/people';
import { deferred } from '~/tests/support/walletFixture';
import { usePeopleSearch } from './usePeopleSearch';

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

test('the found people stay until the next search has ended', async () => {
  const carol = [{ name: 'carol.zun', address: 'C' }];
  let search = deferred<Person[]>();
  const { result } = await renderHook(() => usePeopleSearch(() => search.promise));
  const type = async (text: string) => {
    search = deferred();
    await act(() => result.current.setText(text));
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
  await type('');
  expect(result.current).toMatchObject({ found: undefined, isSearching: false });
});

test('only typing delays a search, and not the text that a page opens with', async () => {
  const find = jest.fn(async () => []);
  const { result } = await renderHook(() => usePeopleSearch(find, 'carol '));
  await act(() => jest.advanceTimersByTimeAsync(1));
  expect(find).toHaveBeenCalledWith('carol');

  await act(() => result.current.setText('dave'));
  await act(() => jest.advanceTimersByTimeAsync(1));
  expect(find).toHaveBeenCalledTimes(1);
});
