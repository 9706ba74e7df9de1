/*
 * Renders the browser with a service that answers on demand, to check that an empty result is only
 * reported for the search it belongs to. One case goes on to another word, the other back to the
 * full list.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { SafeAreaProvider } from 'react-native-safe-area-context';

import { NFTService } from '@/services/nft/NFTService';
import type { NFTCollectionPage } from '@/services/nft/types';
import { deferred } from '~/tests/support/walletFixture';
import { CollectionBrowser } from './CollectionBrowser';

// The browser takes `updateActivity` from here, so it can be rendered without the real provider.
jest.mock('@/stores/auth/AuthProvider', () => ({ useAuth: () => ({ updateActivity() {} }) }));

/**
 * With given metrics the provider renders its children at once instead of waiting for a native
 * measurement.
 */
const metrics = {
  frame: { x: 0, y: 0, width: 390, height: 844 },
  insets: { top: 0, left: 0, right: 0, bottom: 0 },
};
const nothing: NFTCollectionPage = { currentRound: 1, totalCount: 0, collections: [] };
const birds: NFTCollectionPage = {
  ...nothing,
  collections: [{ contractId: 7, name: 'Birds', totalSupply: 1, uniqueOwners: 1 }],
};

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

test.each(['bird', ''])(
  '"Brid" finds nothing, which is not said of the next search "%s"',
  async (next) => {
    let page = deferred<NFTCollectionPage>();
    // Reads `page` at each call, so a request gets the promise that is current when it starts.
    jest.spyOn(NFTService, 'fetchCollections').mockImplementation(() => page.promise);
    const answer = (found: NFTCollectionPage) => act(async () => page.resolve(found));
    const type = async (text: string) => {
      // Comes before the change of text, so that the new request can't receive the old answer.
      page = deferred();
      await fireEvent.changeText(screen.getByLabelText('Search collections'), text);
    };
    // Matches both titles of the empty list, as the one shown depends on the typed text.
    const notice = () => screen.queryByText(/^(No collections found|Search Collections)$/);
    await render(
      <SafeAreaProvider initialMetrics={metrics}>
        <CollectionBrowser onCollectionPress={() => {}} />
      </SafeAreaProvider>,
    );
    await answer(birds);

    await type('brid');
    await act(() => jest.advanceTimersByTimeAsync(1000));
    expect(screen.getByText('Birds')).toBeOnTheScreen(); // stays until the result is there
    await answer(nothing);
    expect(notice()).toBeOnTheScreen();

    await type(next);
    // Still within the typing delay: the empty result for "brid" must already be gone.
    expect(notice()).toBeNull();
    await act(() => jest.advanceTimersByTimeAsync(1000));
    // The request is now running without an answer, which is no reason for a notice either.
    expect(notice()).toBeNull();
    await answer(birds);
    expect(screen.getByText('Birds')).toBeOnTheScreen();
  },
);
