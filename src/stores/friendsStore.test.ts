import { generalStorage } from '@/platform/storage/generalStorage';
import { type Friend, sortFriends } from '@/services/friends/friend';
import { IlumoService } from '@/services/network/names/ilumo';
import type { NameInfo } from '@/services/network/types';
import { runCleanups } from '@/services/reset/cleanups';
import { useFriendsStore } from './friendsStore';

const KEY = '@friends/list';
const store = useFriendsStore.getState;
const friend = (ilumoName: string, more: Partial<Friend> = {}) =>
  ({ ilumoName, address: `address of ${ilumoName}`, isFavorite: false, ...more }) as Friend;
const save = (...friends: unknown[]) => generalStorage.setItem(KEY, JSON.stringify(friends));
const stored = async (): Promise<Friend[]> =>
  JSON.parse((await generalStorage.getItem(KEY)) ?? '[]');
const names = (friends: Friend[]) => friends.map(({ ilumoName }) => ilumoName);

let findAddress: jest.SpyInstance<Promise<NameInfo | null>, [name: string, maxAge?: number]>;

/** Holds the next lookup back. Resolves when it starts, with a function that completes it. */
const holdNextLookup = () =>
  new Promise<(profile: NameInfo) => void>((asked) =>
    findAddress.mockImplementationOnce(() => new Promise(asked)),
  );

beforeEach(async () => {
  jest.spyOn(console, 'error').mockReturnValue();
  findAddress = jest
    .spyOn(IlumoService.getInstance(), 'findAddress')
    .mockImplementation(async (typed) => {
      const name = typed.trim().toLowerCase();
      if (name === 'unanswered.zun') throw new Error('offline');
      return name === 'nobody.zun' ? null : { name, address: 'NEW' };
    });
  useFriendsStore.setState(useFriendsStore.getInitialState());
  await save(friend('ann.zun', { bio: 'Sailor', notes: 'Owes me lunch' }));
});
afterEach(() => jest.restoreAllMocks());

it('adds to the stored list, even if it was not loaded or has been replaced since', async () => {
  expect(await store().addFriend('BEN.zun')).toMatchObject({
    id: expect.stringMatching(/^friend_\d+_[0-9a-z]+$/),
    ilumoName: 'ben.zun',
    isFavorite: false,
  });
  expect(names(await stored())).toEqual(['ann.zun', 'ben.zun']);
  await save(friend('restored.zun'), null, { bio: 'no name' });
  await store().addFriend('cat.zun');
  expect(names(store().friends)).toEqual(['restored.zun', 'cat.zun']);
});

it('shows the names of stored and restored friends in lower case', async () => {
  await save(friend('aIice.zun'));
  await store().initialize();
  expect(names(store().friends)).toEqual(['aiice.zun']);
  await store().toggleFavorite('aIice.zun');
  expect(await stored()).toMatchObject([{ ilumoName: 'aiice.zun', isFavorite: true }]);
});

it('adds a friend only once when called twice at the same time', async () => {
  const results = await Promise.allSettled([
    store().addFriend('ben.zun'),
    store().addFriend('ben.zun'),
  ]);
  expect(results.map(({ status }) => status)).toEqual(['fulfilled', 'rejected']);
  expect(names(await stored())).toEqual(['ann.zun', 'ben.zun']);
});

it.each([
  ['ANN.zun', 1, 'Friend with Ilumo name "ANN.zun" already exists'],
  ['ann.zun ', 1, 'Friend with Ilumo name "ann.zun " already exists'],
  ['nobody.zun', 1, 'Invalid or non-existent Ilumo name: "nobody.zun"'],
  ['unanswered.zun', 1, '"unanswered.zun" could not be looked up'],
  ['ben.zun', 500, 'Maximum number of friends (500) reached'],
])('refuses "%s" with %i friends', async (name, count, message) => {
  await save(...Array.from({ length: count }, (_, i) => friend(`ann${i || ''}.zun`)));
  await expect(store().addFriend(name)).rejects.toThrow(message);
  expect(await stored()).toHaveLength(count);
  expect(store().isLoading).toBe(false);
});

it('keeps changes that are made while profiles are looked up', async () => {
  await store().addFriend('ben.zun');
  const lookup = holdNextLookup();
  const refreshing = store().refreshAllProfiles();
  const completeLookup = await lookup;
  await Promise.all([
    store().toggleFavorite('Ann.zun'),
    store().updateFriendNotes('ann.zun', ' Paid '),
    store().removeFriend('ben.zun'),
  ]);
  expect(store().isLoading).toBe(true);
  completeLookup({ name: 'ann.zun', address: 'MOVED' });
  await refreshing;
  expect(await stored()).toEqual([
    {
      ilumoName: 'ann.zun',
      address: 'address of ann.zun',
      nameMovedTo: 'MOVED',
      bio: 'Sailor',
      isFavorite: true,
      notes: 'Paid',
      profileLastUpdated: expect.any(Number),
    },
  ]);
});

it('marks a friend whose name no longer exists, but not one whose lookup failed', async () => {
  await save(friend('nobody.zun'), friend('unanswered.zun'));
  await store().refreshAllProfiles();
  expect(store().friends.map(({ nameMovedTo }) => nameMovedTo)).toEqual([null, undefined]);
});

it('limits the number of parallel lookups', async () => {
  await save(...Array.from({ length: 30 }, (_, i) => friend(`ann${i}.zun`)));
  let [running, maximum] = [0, 0];
  findAddress.mockImplementation(async (name) => {
    maximum = Math.max(maximum, ++running);
    await new Promise(setImmediate);
    running--;
    return { name, address: `address of ${name}`, bio: 'new' };
  });
  await store().refreshAllProfiles();
  expect(maximum).toBeLessThan(6);
  expect(store().friends.every(({ bio }) => bio === 'new')).toBe(true);
});

it('shows no change that could not be stored, and does not overwrite an unreadable list', async () => {
  await store().initialize();
  jest.spyOn(generalStorage, 'multiSet').mockRejectedValueOnce(new Error('Disk full'));
  await expect(store().removeFriend('ann.zun')).rejects.toMatchObject({
    code: 'FRIEND_STORAGE_ERROR',
    message: 'Disk full',
  });
  jest.spyOn(generalStorage, 'multiGet').mockRejectedValueOnce(new Error('Busy'));
  await expect(store().addFriend('ben.zun')).rejects.toThrow('Busy');
  expect([names(store().friends), names(await stored())]).toEqual([['ann.zun'], ['ann.zun']]);

  await generalStorage.setItem(KEY, '[{"ilumoName":"an');
  await store().addFriend('ben.zun');
  expect(await generalStorage.getItem('@friends/unreadable')).toBe('[{"ilumoName":"an');
});

it('a reset removes all friends, also one that was being added', async () => {
  const lookup = holdNextLookup();
  const adding = store().addFriend('ben.zun');
  const completeLookup = await lookup;
  await runCleanups();
  await generalStorage.removeItem(KEY);
  completeLookup({ name: 'ben.zun', address: 'NEW' });
  await expect(adding).rejects.toThrow('reset');
  expect([store().friends, await stored()]).toEqual([[], []]);
});

it.each([
  ['  ', 1],
  ['LUNCH', 1],
  ['sail', 1],
  ['lunch ', 0],
  ['address', 0],
])('finds "%s" in %i friends', async (query, count) => {
  await store().initialize();
  expect(store().searchFriends(query)).toHaveLength(count);
});

it('sorts favourites first, then by name', () => {
  const friends = [friend('Cat'), friend('zoe', { isFavorite: true }), friend('ben')];
  expect(names(sortFriends(friends))).toEqual(['zoe', 'ben', 'Cat']);
});
