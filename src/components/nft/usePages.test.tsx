import { act, renderHook } from '@testing-library/react-native';

import { type Page, usePages } from './usePages';

/** Records the requests for pages. The test answers them. */
function recordRequests() {
  const requests: { query: string; answer: (page: Page<string> | Error) => Promise<void> }[] = [];
  const read = (query: string) =>
    new Promise<Page<string>>((resolve, reject) => {
      requests.push({
        query,
        answer: (page) => act(async () => (page instanceof Error ? reject(page) : resolve(page))),
      });
    });
  return { requests, read };
}

const show = (read: (query: string) => Promise<Page<string>>, onFailure = () => {}) =>
  renderHook(
    ({ key }: { key: string }) =>
      usePages({
        key,
        read: (nextToken = 'start') => read(`${key} ${nextToken}`),
        idOf: (item) => item,
        onFailure,
      }),
    { initialProps: { key: 'alice' } },
  );

test('a late response for one account is never shown for another', async () => {
  const { requests, read } = recordRequests();
  const { result, rerender } = await show(read);
  await rerender({ key: 'bob' });
  await requests[1]!.answer({ items: ['bird'] });
  await requests[0]!.answer({ items: ['lighthouse'] });
  expect(result.current.items).toEqual(['bird']);

  await rerender({ key: 'alice' });
  expect(result.current.items).toBeUndefined();
});

test('a failed page is reported once, only the user requests it again, and no item is listed twice', async () => {
  const { requests, read } = recordRequests();
  const onFailure = jest.fn();
  const { result } = await show(read, onFailure);
  await requests[0]!.answer({ items: ['a', 'b'], nextToken: '2' });

  await act(async () => {
    result.current.loadMore();
    result.current.loadMore();
  });
  await requests[1]!.answer(new Error('lost'));
  await act(async () => result.current.loadMore()); // the end of the list is still visible
  expect(requests).toHaveLength(2);
  await act(async () => result.current.retryMore!());
  await requests[2]!.answer({ items: ['b', 'c'] });
  expect(requests.map(({ query }) => query)).toEqual(['alice start', 'alice 2', 'alice 2']);
  expect(onFailure).toHaveBeenCalledTimes(1);
  expect(result.current.items).toEqual(['a', 'b', 'c']);
});

test('a list that failed to load is not shown as empty', async () => {
  const { requests, read } = recordRequests();
  const { result } = await show(read);
  await requests[0]!.answer(new Error('lost'));
  expect(result.current).toMatchObject({ items: undefined, hasFailed: true });
  await act(async () => void result.current.reload());
  expect(result.current.hasFailed).toBe(false);
  await requests[1]!.answer({ items: [] });
  expect(result.current.items).toEqual([]);
});

test('a list that failed to load is requested again regularly', async () => {
  jest.useFakeTimers();
  const { requests, read } = recordRequests();
  const { result } = await show(read);
  for (const request of [0, 1]) {
    await requests[request]!.answer(new Error('lost'));
    await act(() => jest.advanceTimersByTime(20_000));
    expect(result.current.hasFailed).toBe(true); // or a screen reader would say it each time
  }
  await act(() => jest.advanceTimersByTime(20_000)); // on a slow network, the next one would not be faster
  await requests[2]!.answer({ items: ['a'] });
  await act(() => jest.advanceTimersByTime(20_000));
  expect(result.current.items).toEqual(['a']);
  expect(requests).toHaveLength(3);
  jest.useRealTimers();
});

test('an empty page does not end the list', async () => {
  const { requests, read } = recordRequests();
  const { result } = await show(read);
  await requests[0]!.answer({ items: [], nextToken: '2' });
  expect(result.current.items).toBeUndefined();
  await requests[1]!.answer({ items: ['a'] });
  expect(result.current.items).toEqual(['a']);
});
