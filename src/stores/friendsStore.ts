import { useEffect, useMemo } from 'react';
import { create } from 'zustand';

import {
  FriendAlreadyExistsError,
  FriendError,
  FriendNotFoundError,
  FriendStorageError,
  InvalidIlumoNameError,
  NameLookupError,
} from '@/services/friends/errors';
import {
  findFriendByName,
  type Friend,
  matchingFriends,
  newFriend,
  sortFriends,
  withProfile,
} from '@/services/friends/friend';
import { readFriends, writeFriends } from '@/services/friends/storedFriends';
import { IlumoService } from '@/services/network/names/ilumo';
import { reportNameFailure } from '@/services/network/names/ilumoApi';
import type { NameInfo } from '@/services/network/types';
import { beforeWalletDataGoes } from '@/services/reset/cleanups';
import { createLimiter } from '@/utils/async/limiter';
import { taskQueue } from '@/utils/async/taskQueue';

const MAX_FRIENDS = 500;
/** Of the names that a refresh asks for, how many at a time. */
const LOOKUPS_AT_ONCE = 4;

interface FriendsStore {
  /** In the order of adding. */
  friends: Friend[];
  isLoading: boolean;
  isInitialized: boolean;
  /** The stored list could not be read: having no friends here says nothing. */
  hasFailed: boolean;
  /** Reads the stored list, also anew. Never fails. */
  initialize(): Promise<void>;
  addFriend(name: string): Promise<Friend>;
  removeFriend(name: string): Promise<void>;
  getFriend(name: string): Friend | undefined;
  toggleFavorite(name: string): Promise<void>;
  updateFriendNotes(name: string, notes: string): Promise<void>;
  /** A name that is another address's, or nobody's, is marked, and never followed by itself. */
  refreshFriendProfile(name: string): Promise<void>;
  refreshAllProfiles(): Promise<void>;
  /** From now on the friend is whoever has the name. */
  followName(name: string): Promise<void>;
  searchFriends(query: string): Friend[];
}

const ilumo = () => IlumoService.getInstance();
/** Null when nobody has the name; fails when that can't be told. */
const lookUp = (name: string) => ilumo().withServiceEnabled(() => ilumo().findAddress(name));

async function requireProfile(name: string): Promise<NameInfo> {
  const profile = await lookUp(name).catch((cause) => {
    throw new NameLookupError(name, { cause });
  });
  if (!profile) throw new InvalidIlumoNameError(name);
  return profile;
}

function requireFriend(friends: Friend[], name: string): Friend {
  const friend = findFriendByName(friends, name);
  if (!friend) throw new FriendNotFoundError(name);
  return friend;
}

function requireRoom(friends: Friend[], name: string, knownAs = name): void {
  if (findFriendByName(friends, knownAs)) throw new FriendAlreadyExistsError(name);
  if (friends.length >= MAX_FRIENDS)
    throw new FriendStorageError(`Maximum number of friends (${MAX_FRIENDS}) reached`);
}

export const useFriendsStore = create<FriendsStore>((set, get) => {
  const runExclusive = taskQueue();
  let running = 0;
  let resets = 0;

  async function forget() {
    resets++;
    await runExclusive(async () => set({ friends: [] }));
  }

  /** Each change starts from what is stored, so none undoes another, nor a restore. */
  const change = (edit?: (friends: Friend[]) => Friend[]) =>
    runExclusive(async () => {
      beforeWalletDataGoes(forget);
      const stored = await readFriends();
      const friends = edit?.(stored) ?? stored;
      if (edit) await writeFriends(friends);
      set({ friends, isInitialized: true, hasFailed: false });
      return friends;
    });
  const load = () => change();

  async function whileLoading<T>(work: () => Promise<T>): Promise<T> {
    running++;
    set({ isLoading: true });
    try {
      return await work();
    } finally {
      set({ isLoading: --running > 0 });
    }
  }

  async function replace(name: string, otherwise: string, edit: (friend: Friend) => Friend | []) {
    try {
      await change((friends) => {
        const chosen = requireFriend(friends, name);
        return friends.flatMap((friend) => (friend === chosen ? edit(friend) : friend));
      });
    } catch (cause) {
      if (cause instanceof FriendError) throw cause;
      throw new FriendStorageError((cause as Error | undefined)?.message || otherwise, { cause });
    }
  }

  async function refresh(names: string[]) {
    const inPlace = createLimiter(LOOKUPS_AT_ONCE);
    const profiles = new Map<string, NameInfo | null>();
    const ask = async (name: string) => void profiles.set(name, await lookUp(name));
    const unanswered = (error: unknown) => reportNameFailure('Failed to look up a friend:', error);
    await Promise.all(names.map((name) => inPlace(() => ask(name)).catch(unanswered)));
    if (profiles.size === 0) return;
    await change((friends) =>
      friends.map((friend) => {
        const profile = profiles.get(friend.ilumoName);
        return profile === undefined ? friend : withProfile(friend, profile);
      }),
    );
  }

  return {
    friends: [],
    isLoading: false,
    isInitialized: false,
    hasFailed: false,

    async initialize() {
      await whileLoading(load).catch((error) => {
        console.error('Failed to initialize friends store:', error);
        set({ isInitialized: true, hasFailed: true });
      });
    },

    async addFriend(name) {
      const resetsBefore = resets;
      requireRoom(await load(), name);
      return whileLoading(async () => {
        const friend = newFriend(await requireProfile(name));
        await change((friends) => {
          if (resets !== resetsBefore) throw new FriendStorageError('The wallet has been reset');
          requireRoom(friends, name, friend.ilumoName);
          return [...friends, friend];
        });
        return friend;
      });
    },

    removeFriend: (name) => whileLoading(() => replace(name, 'Failed to remove friend', () => [])),
    toggleFavorite: (name) =>
      replace(name, 'Failed to toggle favorite', (friend) => ({
        ...friend,
        isFavorite: !friend.isFavorite,
      })),
    updateFriendNotes: (name, notes) =>
      replace(name, 'Failed to update notes', (friend) => ({
        ...friend,
        notes: notes.trim() || undefined,
      })),

    async refreshFriendProfile(name) {
      if (!get().isInitialized) await get().initialize();
      await refresh([requireFriend(get().friends, name).ilumoName]).catch((error) =>
        console.error(`Failed to refresh profile for ${name}:`, error),
      );
    },
    refreshAllProfiles: () =>
      whileLoading(async () => refresh((await load()).map(({ ilumoName }) => ilumoName))).catch(
        (error) => console.error('Failed to refresh all profiles:', error),
      ),

    async followName(name) {
      await replace(name, 'Failed to update the address', ({ nameMovedTo, ...friend }) => ({
        ...friend,
        address: nameMovedTo ?? friend.address,
      }));
      await get().refreshFriendProfile(name);
    },

    getFriend: (name) => findFriendByName(get().friends, name),
    searchFriends: (query) => matchingFriends(get().friends, query),
  };
});

/** Has the stored list read, if nobody has yet. */
export function useSortedFriends(): Friend[] {
  useEffect(() => {
    const { isInitialized, initialize } = useFriendsStore.getState();
    if (!isInitialized) void initialize();
  }, []);
  const friends = useFriendsStore((state) => state.friends);
  return useMemo(() => sortFriends(friends), [friends]);
}
