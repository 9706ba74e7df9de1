/*
 * Tests `AccountAvatar` together with its picture lookup, with the name service and the avatar
 * cache replaced by spies. The `expo-image` mock renders a picture as its URL, so the tests can
 * tell by text whether an avatar shows a picture or the initials of the generated one. Each test
 * renders avatars, changes what the service, network or wallet reports, and then checks both the
 * text and the requests made.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import type { PropsWithChildren } from 'react';

import { deferred, createWatchWallet } from '~/tests/support/walletFixture';
import { reportRequest } from '@/platform/http/reconnections';
import type { AccountRecord } from '@/services/model/types';
import { AvatarCacheService } from '@/services/avatars/AvatarCacheService';
import { IlumoService } from '@/services/network/names/ilumo';
import { useWalletStore } from '@/stores/walletStore';
import { defaultThemeContext, ThemeContext } from '@/theme/ThemeContext';
import { AccountAvatar } from './AccountAvatar';

/** Shows the picture's URL instead. Pressing it simulates that the picture fails to load. */
jest.mock('expo-image', () => {
  // Loaded inside the factory because Jest hoists `jest.mock` above the imports, so an imported
  // `Text` could not be used here.
  const { Text } = jest.requireActual('react-native');
  return {
    Image: ({ source, onError }: { source: string; onError: () => void }) => (
      <Text onPress={onError}>{source}</Text>
    ),
  };
});

const wrapper = ({ children }: PropsWithChildren) => (
  <ThemeContext.Provider value={defaultThemeContext}>{children}</ThemeContext.Provider>
);
// Avatars are hidden from screen readers, and therefore also from the default queries
const shown = (text: string) => screen.queryAllByText(text, { includeHiddenElements: true });

let getNames: jest.SpyInstance;
let getAvatarUrl: jest.SpyInstance;
// By default no address has a name, a picture or a cached avatar. The spies sit on the prototypes,
// so they also apply to instances that the app code creates itself.
beforeEach(() => {
  getNames = jest.spyOn(IlumoService.prototype, 'getNames').mockResolvedValue(new Map());
  getAvatarUrl = jest.spyOn(IlumoService.prototype, 'getAvatarUrl').mockResolvedValue(null);
  jest.spyOn(AvatarCacheService.prototype, 'getCachedAvatar').mockResolvedValue(null);
  jest.spyOn(AvatarCacheService.prototype, 'cacheAvatar').mockResolvedValue(null);
});
afterEach(() => jest.restoreAllMocks());

test('avatars of the same address share one lookup, and show the initials if the picture fails to load', async () => {
  // Keeps the lookup pending until the test resolves it, which makes the initials before the
  // answer observable.
  const found = deferred<string>();
  getAvatarUrl.mockReturnValue(found.promise);
  const avatars = Array.from({ length: 10 }, (_, i) => <AccountAvatar key={i} address="SHARED" />);
  await render(<>{avatars}</>, { wrapper });
  expect(shown('SH')).toHaveLength(10);

  await act(async () => found.resolve('https://pictures.test/shared'));
  // One request for ten avatars. The `false` means no large picture, as the default size of 32 is
  // below the limit.
  expect(getAvatarUrl.mock.calls).toEqual([['SHARED', false]]);
  expect(shown('https://pictures.test/shared')).toHaveLength(10);

  // Only the pressed avatar falls back to its initials. A load error is kept per avatar and
  // doesn't discard the shared URL.
  await fireEvent.press(shown('https://pictures.test/shared')[0]!);
  expect(shown('SH')).toHaveLength(1);
});

test('the names of several avatars are requested together, and large avatars request large pictures', async () => {
  await render(
    <>
      <AccountAvatar address="A1" size={64} />
      <AccountAvatar address="B2" size={80} />
      <AccountAvatar />
      <AccountAvatar address="C3" useIlumoAvatar={false} />
    </>,
    { wrapper },
  );
  expect(getNames.mock.calls).toEqual([[['A1', 'B2']]]);
  // The limit of 64 is inclusive: size 64 still gets the small picture, and 80 the large one. `C3`
  // has lookups turned off and is missing from both lists.
  expect(getAvatarUrl.mock.calls).toEqual([
    ['A1', false],
    ['B2', true],
  ]);
  expect(shown('??')).toHaveLength(1);
});

test('avatars are looked up again once the network is back', async () => {
  await render(<AccountAvatar address="OFFLINE" />, { wrapper });
  // Set after rendering, so the first lookup has already used the default answer `null`. Only a
  // second lookup can find this URL.
  getAvatarUrl.mockResolvedValue('https://pictures.test/late');
  // A failed request followed by a successful one counts as a reconnection.
  await act(async () => [false, true].forEach(reportRequest));
  expect(shown('https://pictures.test/late')).toHaveLength(1);
  expect(getAvatarUrl).toHaveBeenCalledTimes(2);
});

test("avatars in the wallet's accounts need no lookup, and change with the account", async () => {
  const { accounts } = await createWatchWallet(1);
  const { address } = accounts[0]!;
  // Builds new wallet and account objects instead of changing the existing ones, so that the
  // store's subscribers notice the new picture.
  const setPicture = (avatarUrl: string) =>
    useWalletStore.setState(({ wallet }) => ({
      wallet: { ...wallet!, accounts: [{ ...accounts[0]!, avatarUrl } as AccountRecord] },
    }));
  setPicture('https://pictures.test/old');
  await render(<AccountAvatar address={address} />, { wrapper });
  expect(shown('https://pictures.test/old')).toHaveLength(1);

  await act(() => setPicture('ipfs://new'));
  expect(shown('https://pictures.test/old')).toHaveLength(0);
  expect(shown(address.slice(0, 2))).toHaveLength(0);
  expect(getAvatarUrl).not.toHaveBeenCalled();
});
