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

let say: jest.SpyInstance;
let answer: jest.SpyInstance;
beforeEach(() => {
  setNFTTheme.mockReset();
  say = jest.spyOn(dialogs, 'showDialog').mockReturnValue();
  answer = jest.spyOn(globalThis, 'fetch').mockImplementation(async () => new Response());
});
afterEach(() => jest.restoreAllMocks());

test.each([
  ['Success', 'Theme has been set successfully!', () => {}],
  [
    'Error',
    expect.stringMatching(/^Failed to extract/),
    () => setNFTTheme.mockRejectedValue(new Error()),
  ],
  // A server that refuses to say whether it has the picture
  [
    'Success',
    'Theme has been set successfully!',
    () => answer.mockImplementation(async () => new Response(null, { status: 405 })),
  ],
])('says how it ended: %s, %s', async (title, text, arrange) => {
  arrange();
  const { result } = await renderHook(() => useNftTheme(), { wrapper });
  await act(async () => result.current.pick(nft('1')));
  expect(say.mock.calls).toEqual([[title, text]]);
  expect(result.current.processingKey).toBeUndefined();
});

test('a picker says when the picture can’t be had', async () => {
  answer.mockRejectedValue(new Error());
  const { result } = await renderHook(() => useNftTheme({ isPicker: true }), { wrapper });
  await act(async () => result.current.pick(nft('1')));
  expect(say.mock.calls).toEqual([['Error', expect.stringMatching(/^Unable to load/)]]);
  expect(setNFTTheme).not.toHaveBeenCalled();
});

test('of two choices only the later one counts, and ends the first without a word', async () => {
  const slow = deferred<Response>();
  answer.mockReturnValueOnce(slow.promise);
  const { result } = await renderHook(() => useNftTheme({ isPicker: true }), { wrapper });
  let first: Promise<void>;
  await act(async () => void (first = result.current.pick(nft('1'))));
  await act(async () => result.current.pick(nft('2')));
  await act(async () => {
    slow.resolve(new Response());
    await first;
  });
  expect(setNFTTheme.mock.calls).toEqual([[expect.objectContaining({ tokenId: '2' })]]);
  expect(say).not.toHaveBeenCalled();
});
