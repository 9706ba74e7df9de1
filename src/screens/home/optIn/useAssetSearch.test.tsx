import { act, renderHook } from '@testing-library/react-native';

import { NetworkService } from '@/services/network/NetworkService';
import type { NetworkId } from '@/services/network/networks';
import type { AssetSearchPage } from '@/services/network/types';
import { RequestFailure } from '@/utils/errors/RequestFailure';
import { deferred } from '~/tests/support/walletFixture';
import { useAssetSearch } from './useAssetSearch';

const page = (...names: string[]): AssetSearchPage => ({
  assets: names.map((name, place) => ({
    index: place + 1,
    params: { name, total: 1n, decimals: 0, creator: '' },
  })),
});

/** Mocks the given number of searches. The tests resolve them, in any order. */
function mockSearches(count: number) {
  const results = Array.from({ length: count }, () => deferred<AssetSearchPage>());
  const search = jest.spyOn(NetworkService.prototype, 'searchAssets');
  for (const { promise } of results) search.mockReturnValueOnce(promise);
  return results;
}

async function openSearch() {
  const hook = await renderHook((networkId: NetworkId) => useAssetSearch(networkId), {
    initialProps: 'zun-mainnet',
  });
  const searchFor = async (query: string) => {
    await act(() => hook.result.current.setQuery(query));
    await act(() => void hook.result.current.search());
  };
  const found = () => hook.result.current.assets.map(({ params }) => params.name);
  return { ...hook, searchFor, found };
}

afterEach(() => jest.restoreAllMocks());

test('a late response to an earlier search is ignored', async () => {
  const [first, second] = mockSearches(2);
  const { searchFor, found } = await openSearch();
  await searchFor('old');
  await searchFor('new');
  await act(() => second!.resolve(page('New')));
  await act(() => first!.resolve(page('Old')));
  expect(found()).toEqual(['New']);
});

test('a response of the previous network is ignored', async () => {
  const [response] = mockSearches(1);
  const { result, rerender, searchFor, found } = await openSearch();
  await searchFor('1');
  await act(() => result.current.clear());
  await rerender('algorand-mainnet');
  await act(() => response!.resolve(page('The other one')));
  expect(found()).toEqual([]);
  expect(result.current.isSearching).toBeFalsy();
});

test('further pages are appended, and a failure keeps the results', async () => {
  const [first, second, third] = mockSearches(3);
  const { result, searchFor, found } = await openSearch();
  await searchFor('thing');
  await act(() => first!.resolve({ ...page('One'), nextToken: 'a' }));
  await act(() => void result.current.loadMore());
  await act(() => second!.resolve({ ...page('Two'), nextToken: 'b' }));
  await act(() => void result.current.loadMore());
  await act(() => third!.reject(new RequestFailure('noConnection')));
  expect(found()).toEqual(['One', 'Two']);
  expect(result.current).toMatchObject({
    error: expect.stringMatching(/^Error searching for assets: The network cannot be reached/),
    nextToken: 'b',
  });
});

test.each([
  ['  ', 'Please enter an Asset ID or name'],
  ['nothing like it', 'No assets found'],
])('a search for "%s" shows an error', async (query, error) => {
  const [response] = mockSearches(1);
  const { result, searchFor } = await openSearch();
  await searchFor(query);
  await act(() => response!.resolve(page()));
  expect(result.current.error).toBe(error);
});
