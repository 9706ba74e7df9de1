/*
 * Checks what `useNftTheme` reports and applies when an NFT is picked. The dialog, `fetch` and the
 * context's `setNFTTheme` are replaced by mocks, and the tests read the result from their recorded
 * calls. The defaults let everything succeed, and a test overrides only what it needs.
 */
import { act, renderHook } from '@testing-library/react-native';
import type { PropsWithChildren } from 'react';
import { deferred } from '~/tests/support/walletFixture';
import * as dialogs from '@/platform/dialogs/dialogs';
import type { NFTToken } from '@/services/nft/types';
import { defaultThemeContext, ThemeContext } from '@/theme/ThemeContext';
import { useNftTheme } from './useNftTheme';

const nft = (tokenId: string): NFTToken => ({
  contractId: 7,
  tokenId,
  owner: '',
  metadata: { name: 'A' },
  isBurned: false,
  imageUrl: `https://nft.test/${tokenId}.png`,
});
const setNFTTheme = jest.fn();
const wrapper = ({ children }: PropsWithChildren) => (
  <ThemeContext.Provider value={{ ...defaultThemeContext, setNFTTheme }}>
    {children}
  </ThemeContext.Provider>
);

let dialog: jest.SpyInstance;
let request: jest.SpyInstance;
beforeEach(() => {
  // This mock is made once for the whole file, so the rejection that one case sets, and the calls
  // recorded so far, have to be removed before the next test.
  setNFTTheme.mockReset();
  dialog = jest.spyOn(dialogs, 'showDialog').mockReturnValue();
  // A `Response` without arguments has status 200. Each call gets a new one.
  request = jest.spyOn(globalThis, 'fetch').mockImplementation(async () => new Response());
});
afterEach(() => jest.restoreAllMocks());

test.each([
  ['Success', 'Theme has been set successfully!', () => {}],
  [
    'Error',
    expect.stringMatching(/^Failed to extract/),
    () => setNFTTheme.mockRejectedValue(new Error()),
  ],
  // A server that doesn't support HEAD requests
  [
    'Success',
    'Theme has been set successfully!',
    () => request.mockImplementation(async () => new Response(null, { status: 405 })),
  ],
])('reports the result: %s, %s', async (title, text, arrange) => {
  // Has to run before the pick, as it replaces the defaults from `beforeEach`.
  arrange();
  const { result } = await renderHook(() => useNftTheme(), { wrapper });
  await act(async () => result.current.pick(nft('1')));
  // Comparing the whole list of calls also proves that there was just one dialog.
  expect(dialog.mock.calls).toEqual([[title, text]]);
  expect(result.current.processingKey).toBeUndefined();
});

test.each([
  ['can’t be loaded', nft('1'), /^Unable to load/],
  ['is missing', { ...nft('1'), imageUrl: undefined }, /does not have a valid image/],
])('a picker reports that the picture %s', async (_case, chosen, text) => {
  // The request would fail in both cases, yet an NFT without a picture must get its own message.
  request.mockRejectedValue(new Error());
  const { result } = await renderHook(() => useNftTheme({ isPicker: true }), { wrapper });
  await act(async () => result.current.pick(chosen));
  expect(dialog.mock.calls).toEqual([['Error', expect.stringMatching(text)]]);
  expect(setNFTTheme).not.toHaveBeenCalled();
});

test('only the last of two choices is applied, and the first reports nothing', async () => {
  const slow = deferred<Response>();
  // Only the first request waits for `slow`; the second gets the immediate answer from
  // `beforeEach`.
  request.mockReturnValueOnce(slow.promise);
  const { result } = await renderHook(() => useNftTheme({ isPicker: true }), { wrapper });
  let first: Promise<void>;
  // `void` keeps the promise from being returned to `act`, which would wait for it forever: it
  // can't settle before `slow` is resolved below.
  await act(async () => void (first = result.current.pick(nft('1'))));
  await act(async () => result.current.pick(nft('2')));
  // The first answer arrives when the second choice is already done. Waiting for `first` gives a
  // late theme or dialog the chance to show up in the checks.
  await act(async () => {
    slow.resolve(new Response());
    await first;
  });
  expect(setNFTTheme.mock.calls).toEqual([[expect.objectContaining({ tokenId: '2' })]]);
  // This covers the second choice as well: with `isPicker`, success is not reported by a dialog.
  expect(dialog).not.toHaveBeenCalled();
});
