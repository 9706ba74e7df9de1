/*
 * Runs the update store against a mocked update service, toast and network fetch; the allow-list
 * check and the storage are not mocked here, so their effects count too. Before each test the
 * store returns to its initial state, with update A on offer and a list that allows A and B. A
 * test then changes an answer or a stored value, calls the store's actions and looks at the
 * toasts, the flags and the calls to `fetch` and `reload`.
 */
import Toast from 'react-native-toast-message';

import { fetchText } from '@/platform/http/fetchText';
import { generalStorage } from '@/platform/storage/generalStorage';
import { updateService } from '@/platform/updates/updateService';
import { updateHooks, useUpdateStore } from './updateStore';

jest.mock('react-native-toast-message', () => ({ show: jest.fn() }));
jest.mock('@/platform/http/fetchText');
jest.mock('@/platform/updates/updateService', () => ({
  updateService: { check: jest.fn(), fetch: jest.fn(), pendingId: jest.fn(), reload: jest.fn() },
}));

/**
 * Both keys must equal those used by the code under test, or the tests would plant and read values
 * that it never sees.
 */
const CACHE = '@update/validationCache';
const DISMISSED = '@update/dismissedUpdateId';
/**
 * The clock stands still at this time, so the age of a cache entry is exact to the millisecond.
 */
const NOW = 1_800_000_000_000;

const service = jest.mocked(updateService);
const store = useUpdateStore.getState;
/**
 * Holds the titles in the order of the calls, so a comparison with `toEqual` also fails on an
 * additional toast.
 */
const toasts = () => jest.mocked(Toast.show).mock.calls.map(([{ text1 }]) => text1);

/**
 * A and B are in the second record, so a search that stops at the first would miss them.
 */
const listing = { validUpdates: [{ ids: ['old'] }, { ids: ['A', 'B'] }] };
/**
 * A stays listed here, which shows that a revocation outweighs a listing.
 */
const revoking = { ...listing, revokedUpdates: ['A'] };
/**
 * The body is the same JSON for a bad status, so with 503 it is the status alone that makes the
 * list unusable.
 */
const site = (list: unknown, status = 200) =>
  jest
    .mocked(fetchText)
    .mockResolvedValue({ ok: status === 200, status, statusText: '', text: JSON.stringify(list) });

beforeEach(async () => {
  // Spies are removed and mocks emptied first; the defaults below have to come after this, or they
  // would be wiped as well.
  jest.restoreAllMocks();
  jest.resetAllMocks();
  jest.spyOn(console, 'warn').mockReturnValue();
  jest.spyOn(Date, 'now').mockReturnValue(NOW);
  // `true` replaces the state instead of merging into it. A merge would keep a `dismissedUpdateId`
  // from an earlier test, because the initial state has no such key to overwrite it.
  useUpdateStore.setState(useUpdateStore.getInitialState(), true);
  // Storage outlives the store's state. With the clock standing still, a list cached by an earlier
  // test would still be fresh and hide the one set below.
  await generalStorage.multiRemove([CACHE, DISMISSED]);
  site(listing);
  service.check.mockResolvedValue({ id: 'A' });
  service.fetch.mockResolvedValue({ id: 'A' });
});

// Each row changes one default. The ids given as the text 'ABC' matter because 'ABC'.includes('A')
// is true: without a check of the type, A would pass as listed.
test.each<[string, () => unknown, string]>([
  ['no update', () => service.check.mockResolvedValue(undefined), 'No updates available'],
  ['one without an id', () => service.check.mockResolvedValue({}), 'Update error'],
  ['an unlisted one', () => service.check.mockResolvedValue({ id: 'C' }), 'Update rejected'],
  ['one that is listed and revoked', () => site(revoking), 'Update rejected'],
  ['no list', () => site(listing, 503), 'Validation unavailable'],
  ['a list without records', () => site({}), 'Update check failed'],
  ['a text for its ids', () => site({ validUpdates: [{ ids: 'ABC' }] }), 'Update check failed'],
  ['a bad signature', () => service.check.mockRejectedValue(new Error()), 'Update check failed'],
])('a check that meets %s offers nothing, and says so unless silent', async (_, arrange, toast) => {
  arrange();
  // The silent check comes first, so the single toast expected below must stem from the second
  // one.
  expect(await store().checkForUpdate({ silent: true })).toBe(false);
  expect(await store().checkForUpdate()).toBe(false);
  expect(toasts()).toEqual([toast]);
  expect(store()).toMatchObject({ isUpdateAvailable: false, isChecking: false });
});

// The limit is 300,000 ms: an age of 299,999 is still fresh, 300,000 is not.
test.each([
  ['a fresh cache is used', JSON.stringify({ data: listing, timestamp: NOW - 299_999 }), true],
  ['a stale one is not', JSON.stringify({ data: listing, timestamp: NOW - 300_000 }), false],
  ['nor one from the future', JSON.stringify({ data: listing, timestamp: NOW + 1 }), false],
  ['nor one without a list', JSON.stringify({ data: {}, timestamp: NOW }), false],
  ['nor a truncated one', '{"data":', false],
])('%s', async (_, cache, isUsed) => {
  await generalStorage.setItem(CACHE, cache);
  // The cache allows A and the site revokes it, so the toast tells which of the two lists was
  // used.
  site(revoking);
  await store().checkForUpdate();
  await store().checkForUpdate();
  expect(toasts()).toEqual(Array(2).fill(isUsed ? 'Update available' : 'Update rejected'));
  // Two checks cause one request when the planted cache is unusable, as the second check uses the
  // list that the first has stored.
  expect(fetchText).toHaveBeenCalledTimes(isUsed ? 0 : 1);
});

// The check before `change` leaves a fresh list in the cache. The first two rows therefore pass
// only because the installation skips the cache. In the third, B is allowed too, but it is not the
// update that was offered.
test.each<[string, () => unknown, string]>([
  ['it was revoked', () => site(revoking), 'Update rejected'],
  ['the list can’t be loaded', () => site(listing, 503), 'Validation unavailable'],
  [
    'another update replaced it',
    () => service.check.mockResolvedValue({ id: 'B' }),
    'Update rejected',
  ],
])('an offered update is not downloaded when %s', async (_, change, toast) => {
  await store().checkForUpdate({ silent: true });
  change();
  await store().downloadAndInstall();
  expect(service.fetch).not.toHaveBeenCalled();
  expect(service.reload).not.toHaveBeenCalled();
  expect(toasts()).toEqual([toast]);
  expect(store()).toMatchObject({ isUpdateAvailable: false, isDownloading: false });
});

// Getting B instead of A withdraws the offer. After a download that yields nothing or throws, the
// offer stays, so the user can try again.
test.each<[string, () => unknown, boolean]>([
  ['Update rejected', () => service.fetch.mockResolvedValue({ id: 'B' }), false],
  ['Download failed', () => service.fetch.mockResolvedValue(undefined), true],
  ['Update failed', () => service.fetch.mockRejectedValue(new Error('Disk full')), true],
])('a fetch that ends in "%s" restarts nothing', async (toast, arrange, isUpdateAvailable) => {
  await store().checkForUpdate({ silent: true });
  arrange();
  await store().downloadAndInstall();
  expect(service.reload).not.toHaveBeenCalled();
  expect(toasts()).toEqual([toast]);
  expect(store()).toMatchObject({ isUpdateAvailable, isDownloading: false, isInstalling: false });
});

test.each([
  ['A', 1],
  ['B', 0],
])(
  'with %s pending, two taps on downloaded A fetch nothing and restart %i times',
  async (id, n) => {
    service.pendingId.mockReturnValue(id);
    await store().setUpdateAvailable('A', true);
    // The first tap sets `isInstalling` before it first waits, so the second finds the flag set
    // and returns. With B pending, a restart would run another update than the offered one.
    await Promise.all([store().downloadAndInstall(), store().downloadAndInstall()]);
    expect(service.fetch).not.toHaveBeenCalled();
    expect(service.reload).toHaveBeenCalledTimes(n);
  },
);

test('a download that ends while the user is busy restarts the app only when it is tapped again', async () => {
  let isBusy = true;
  // The outer function is called when the installation starts, the inner one after the download,
  // so it reads `isBusy` at that moment.
  updateHooks.watchUser = () => () => !isBusy;
  await store().checkForUpdate({ silent: true });
  await store().downloadAndInstall();
  expect(service.reload).not.toHaveBeenCalled();
  expect(toasts()).toEqual(['Update ready']);
  expect(store()).toMatchObject({
    isUpdateAvailable: true,
    isDownloaded: true,
    isInstalling: false,
  });
  isBusy = false;
  // The second tap skips the download and relies on `pendingId` to confirm that A is what a
  // restart would run.
  service.pendingId.mockReturnValue('A');
  await store().downloadAndInstall();
  expect(service.fetch).toHaveBeenCalledTimes(1);
  expect(service.reload).toHaveBeenCalled();
  // The hook is not part of the store's state, so `beforeEach` would not remove it.
  updateHooks.watchUser = undefined;
});

test('a dismissal survives a restart and a check, until there is another update', async () => {
  await store().checkForUpdate();
  await store().dismissUpdate();
  // Imitates a restart: the memory is emptied while the stored dismissal remains.
  useUpdateStore.setState(useUpdateStore.getInitialState(), true);
  await store().loadDismissedUpdateId();
  await store().setUpdateAvailable('A', true);
  expect(store().isUpdateAvailable).toBe(false);

  // A check offers A in spite of the dismissal, but leaves the dismissal stored. Only finding B
  // clears it.
  expect(await store().checkForUpdate()).toBe(true);
  expect(await generalStorage.getItem(DISMISSED)).toBe('A');
  service.check.mockResolvedValue({ id: 'B' });
  await store().checkForUpdate();
  expect(await generalStorage.getItem(DISMISSED)).toBeNull();
});
