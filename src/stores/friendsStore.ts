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
import { beforeWalletDataDeletion } from '@/services/reset/cleanups';
import { createLimiter } from '@/utils/async/limiter';
import { taskQueue } from '@/utils/async/taskQueue';

const MAX_FRIENDS = 500;
const MAX_PARALLEL_LOOKUPS = 4;

interface FriendsStore {
  /** In the order in which they were added. */
  friends: Friend[];
  isLoading: boolean;
  isInitialized: boolean;
  /** The stored list could not be read, so `friends` may be empty although there are some. */
  hasFailed: boolean;
  /** Reads the stored list, also if it was read before. Never rejects. */
  initialize(): Promise<void>;
  addFriend(name: string): Promise<Friend>;
  removeFriend(name: string): Promise<void>;
  getFriend(name: string): Friend | undefined;
  toggleFavorite(name: string): Promise<void>;
  updateFriendNotes(name: string, notes: string): Promise<void>;
  /** If the name belongs to another address now, or to none, the friend is marked but keeps the address. */
  refreshFriendProfile(name: string): Promise<void>;
  refreshAllProfiles(): Promise<void>;
  /** Replaces the friend's address by the one that the name belongs to now. */
  followName(name: string): Promise<void>;
  searchFriends(query: string): Friend[];
}

const ilumo = () => IlumoService.getInstance();
/** Returns null when the name doesn't exist. Rejects when the lookup fails. */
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

function assertCanAdd(friends: Friend[], name: string, knownAs = name): void {
  if (findFriendByName(friends, knownAs)) throw new FriendAlreadyExistsError(name);
  if (friends.length >= MAX_FRIENDS)
    throw new FriendStorageError(`Maximum number of friends (${MAX_FRIENDS}) reached`);
}

export const useFriendsStore = create<FriendsStore>((set, get) => {
  const runExclusive = taskQueue();
  let pendingCount = 0;
  let resetCount = 0;

  async function reset() {
    resetCount++;
    await runExclusive(async () => set({ friends: [] }));
  }

  /** Each change starts from the stored list, so that it undoes neither another change nor a restored backup. */
  const change = (edit?: (friends: Friend[]) => Friend[]) =>
    runExclusive(async () => {
      beforeWalletDataDeletion(reset);
      const stored = await readFriends();
      const friends = edit?.(stored) ?? stored;
      if (edit) await writeFriends(friends);
      set({ friends, isInitialized: true, hasFailed: false });
      return friends;
    });
  const load = () => change();

  async function whileLoading<T>(work: () => Promise<T>): Promise<T> {
    pendingCount++;
    set({ isLoading: true });
    try {
      return await work();
    } finally {
      set({ isLoading: --pendingCount > 0 });
    }
  }

  async function editFriend(
    name: string,
    fallbackMessage: string,
    edit: (friend: Friend) => Friend | [],
  ) {
    try {
      await change((friends) => {
        const chosen = requireFriend(friends, name);
        return friends.flatMap((friend) => (friend === chosen ? edit(friend) : friend));
      });
    } catch (cause) {
      if (cause instanceof FriendError) throw cause;
      throw new FriendStorageError((cause as Error | undefined)?.message || fallbackMessage, {
        cause,
      });
    }
  }

  async function refresh(names: string[]) {
    const limit = createLimiter(MAX_PARALLEL_LOOKUPS);
    const profiles = new Map<string, NameInfo | null>();
    const loadProfile = async (name: string) => void profiles.set(name, await lookUp(name));
    const onFailure = (error: unknown) => reportNameFailure('Failed to look up a friend:', error);
    await Promise.all(names.map((name) => limit(() => loadProfile(name)).catch(onFailure)));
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
      const resetsBefore = resetCount;
      assertCanAdd(await load(), name);
      return whileLoading(async () => {
        const friend = newFriend(await requireProfile(name));
        await change((friends) => {
          if (resetCount !== resetsBefore)
            throw new FriendStorageError('The wallet has been reset');
          assertCanAdd(friends, name, friend.ilumoName);
          return [...friends, friend];
        });
        return friend;
      });
    },

    removeFriend: (name) =>
      whileLoading(() => editFriend(name, 'Failed to remove friend', () => [])),
    toggleFavorite: (name) =>
      editFriend(name, 'Failed to toggle favorite', (friend) => ({
        ...friend,
        isFavorite: !friend.isFavorite,
      })),
    updateFriendNotes: (name, notes) =>
      editFriend(name, 'Failed to update notes', (friend) => ({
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
      await editFriend(name, 'Failed to update the address', ({ nameMovedTo, ...friend }) => ({
        ...friend,
        address: nameMovedTo ?? friend.address,
      }));
      await get().refreshFriendProfile(name);
    },

    getFriend: (name) => findFriendByName(get().friends, name),
    searchFriends: (query) => matchingFriends(get().friends, query),
  };
});

/** Loads the stored list if that has not happened yet. */
export function useSortedFriends(): Friend[] {
  useEffect(() => {
    const { isInitialized, initialize } = useFriendsStore.getState();
    if (!isInitialized) void initialize();
  }, []);
  const friends = useFriendsStore((state) => state.friends);
  return useMemo(() => sortFriends(friends), [friends]);
}
