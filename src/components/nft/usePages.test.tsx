import { act, renderHook } from '@testing-library/react-native';

import { type Page, usePages } from './usePages';

/** Every question waits until the test answers it. */
function askable() {
  const questions: { asked: string; answer: (page: Page<string> | Error) => Promise<void> }[] = [];
  const read = (asked: string) =>
    new Promise<Page<string>>((resolve, reject) => {
      questions.push({
        asked,
        answer: (page) => act(async () => (page instanceof Error ? reject(page) : resolve(page))),
      });
    });
  return { questions, read };
}

const show = (read: (asked: string) => Promise<Page<string>>, onFailure = () => {}) =>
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

test('a late answer about one account never shows under another', async () => {
  const { questions, read } = askable();
  const { result, rerender } = await show(read);
  await rerender({ key: 'bob' });
  await questions[1]!.answer({ items: ['bird'] });
  await questions[0]!.answer({ items: ['lighthouse'] });
  expect(result.current.items).toEqual(['bird']);

  await rerender({ key: 'alice' });
  expect(result.current.items).toBeUndefined();
});

test('a page that failed is told once and asked for again by a person, and nothing is listed twice', async () => {
  const { questions, read } = askable();
  const onFailure = jest.fn();
  const { result } = await show(read, onFailure);
  await questions[0]!.answer({ items: ['a', 'b'], nextToken: '2' });

  await act(async () => {
    result.current.loadMore();
    result.current.loadMore();
  });
  await questions[1]!.answer(new Error('lost'));
  await act(async () => result.current.loadMore()); // the list's end is still in view
  expect(questions).toHaveLength(2);
  await act(async () => result.current.retryMore!());
  await questions[2]!.answer({ items: ['b', 'c'] });
  expect(questions.map(({ asked }) => asked)).toEqual(['alice start', 'alice 2', 'alice 2']);
  expect(onFailure).toHaveBeenCalledTimes(1);
  expect(result.current.items).toEqual(['a', 'b', 'c']);
});

test('a list that could not be read is not an empty one', async () => {
  const { questions, read } = askable();
  const { result } = await show(read);
  await questions[0]!.answer(new Error('lost'));
  expect(result.current).toMatchObject({ items: undefined, hasFailed: true });
  await act(async () => void result.current.reload());
  expect(result.current.hasFailed).toBe(false);
  await questions[1]!.answer({ items: [] });
  expect(result.current.items).toEqual([]);
});

test('a page of which nothing is shown does not end the list', async () => {
  const { questions, read } = askable();
  const { result } = await show(read);
  await questions[0]!.answer({ items: [], nextToken: '2' });
  expect(result.current.items).toBeUndefined();
  await questions[1]!.answer({ items: ['a'] });
  expect(result.current.items).toEqual(['a']);
});
