import { type NavigationProp, useNavigation } from '@react-navigation/native';
import { FlatList, RefreshControl } from 'react-native';

import { useStableCallback } from '@/components/hooks/useStableCallback';
import { useTicks } from '@/components/hooks/useTicks';
import { useBottomPadding } from '@/components/shell/useBottomPadding';
import { PageLoading } from '@/components/ui/content/PageLoading';
import { PageNotice } from '@/components/ui/content/PageNotice';
import type { RouteParamList } from '@/navigation/routes';
import { LoadFailure } from '@/screens/messages/shared/LoadFailure';
import { findFriendByAddress } from '@/services/friends/friend';
import { useFriendsStore } from '@/stores/friendsStore';
import { useMessagesStore, useSortedThreads } from '@/stores/messagesStore';
import { useThemeColors } from '@/theme/useTheme';
import { NoMessages } from './InboxNotices';
import { ThreadRow } from './ThreadRow';
import { matchesSearch, relativeTime } from './threadTexts';

interface ThreadListProps {
  owner: string;
  search: string;
  isFirstLoad: boolean;
  isRefreshing: boolean;
  failure?: string;
  onRefresh?: () => void;
  onNewMessage: () => void;
}

export function ThreadList(props: ThreadListProps) {
  const { owner, search, isFirstLoad, isRefreshing, failure, onRefresh, onNewMessage } = props;
  const navigation = useNavigation<NavigationProp<RouteParamList>>();
  const { primary } = useThemeColors();
  useTicks(); // the ages of the messages change
  const friends = useFriendsStore((state) => state.friends);
  const hiddenThreads = useMessagesStore((state) => state.hiddenThreads);
  const allThreads = useSortedThreads();
  const threads = allThreads.filter((thread) =>
    matchesSearch(thread, search, findFriendByAddress(friends, thread.friendAddress)?.ilumoName),
  );

  const open = useStableCallback((friendAddress: string) =>
    navigation.navigate('Chat', { friendAddress }),
  );
  const toggleHidden = useStableCallback((address: string) => {
    const { hideThread, unhideThread } = useMessagesStore.getState();
    void (hiddenThreads.has(address) ? unhideThread : hideThread)(owner, address);
  });

  const empty = isFirstLoad ? (
    <PageLoading text="Loading messages..." />
  ) : failure && onRefresh && allThreads.length === 0 ? (
    <LoadFailure isPage text={failure} onRetry={onRefresh} />
  ) : search.trim() ? (
    <PageNotice icon="search" title="No conversations found" text="Try a different search term" />
  ) : (
    <NoMessages onNewMessage={onNewMessage} />
  );

  return (
    <FlatList
      data={threads}
      keyExtractor={({ friendAddress }) => friendAddress}
      keyboardShouldPersistTaps="handled"
      keyboardDismissMode="on-drag"
      contentContainerStyle={{ paddingBottom: useBottomPadding() }}
      refreshControl={
        onRefresh && (
          <RefreshControl refreshing={isRefreshing} onRefresh={onRefresh} tintColor={primary} />
        )
      }
      ListEmptyComponent={empty}
      renderItem={({ item: thread }) => {
        const { friendAddress } = thread;
        return (
          <ThreadRow
            thread={thread}
            time={relativeTime(thread.lastMessageTimestamp)}
            friend={findFriendByAddress(friends, friendAddress)}
            isHidden={hiddenThreads.has(friendAddress)}
            onPress={open}
            onToggleHidden={toggleHidden}
          />
        );
      }}
    />
  );
}
