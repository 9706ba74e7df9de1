/*
 * Loads 300 NFTs through `useOwnNfts` from a simulated server that refuses responses above the
 * caller's limit. The first 200 carry 49,000 characters of metadata each, so large pages fail
 * until the page size has come down. All NFTs must arrive in the end, with fewer than 12 refusals.
 */
import { act, renderHook, waitFor } from '@testing-library/react-native';

import { createWatchWallet } from '~/tests/support/walletFixture';
import { ResponseTooLarge } from '@/platform/http/readBodyUpTo';
import { NFTService } from '@/services/nft/NFTService';
import { useOwnNfts } from './useNftLists';

test('on a slow connection, few responses are refused although strangers have sent many huge NFTs', async () => {
  const { accounts } = await createWatchWallet(1);
  const owner = accounts[0]!.address;
  const nfts = Array.from({ length: 300 }, (_, i) => ({
    contractId: 7,
    tokenId: `${i}`,
    owner,
    metadata: i < 200 ? 'x'.repeat(49_000) : '{}',
  }));
  // Time moves only with requests, 8 seconds for each. That exceeds `MAX_WAIT`, so each read ends
  // after one page, and the page size has to be remembered from one read to the next.
  let now = Date.now();
  jest.spyOn(Date, 'now').mockImplementation(() => now);
  jest.spyOn(console, 'warn').mockReturnValue();
  let refused = 0;
  jest.spyOn(NFTService, 'fetchWithTimeout').mockImplementation(async (url, maxBytes) => {
    now += 8_000;
    const query = new URL(url).searchParams;
    // The first request has no token, and `Number(null)` is 0, so it starts at the first NFT.
    const from = Number(query.get('next-token'));
    const next = from + Number(query.get('limit') ?? 100);
    const tokens = nfts.slice(from, next);
    if (JSON.stringify(tokens).length > maxBytes!) {
      refused++;
      throw new ResponseTooLarge();
    }
    const body = { tokens, 'next-token': next < nfts.length ? next : null };
    return { ok: true, status: 200, statusText: '', json: () => body };
  });
  const { result } = await renderHook(() => useOwnNfts());
  await waitFor(() => expect(result.current.items).toBeDefined());
  while (result.current.hasMore) {
    await act(async () => result.current.loadMore());
    await waitFor(() => expect(result.current.isLoadingMore).toBe(false));
  }
  expect(result.current.items).toHaveLength(nfts.length);
  expect(refused).toBeLessThan(12);
});
