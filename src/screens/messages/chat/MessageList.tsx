import { useEffect, useEffectEvent, useMemo, useRef } from 'react';
import {
  ActivityIndicator,
  FlatList,
  type NativeScrollEvent,
  type NativeSyntheticEvent,
  StyleSheet,
  View,
} from 'react-native';

import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { RetryNotice } from '@/components/ui/content/RetryNotice';
import type { LocalMessage } from '@/stores/messages/localMessages';
import { spacing } from '@/theme/tokens';
import { useThemeColors } from '@/theme/useTheme';
import { getDateFormat } from '@/utils/dateFormat';
import { MessageBubble } from './MessageBubble';
import type { useHistory } from './useHistory';

interface MessageListProps {
  /** Oldest first. */
  messages: LocalMessage[];
  /** The ids of those that may be copies. */
  copies: ReadonlySet<string>;
  hasUnread: boolean;
  isNewestVisible: boolean;
  history: ReturnType<typeof useHistory>;
  onRetry?: (message: LocalMessage) => void;
  onNewestVisibleChange: (isVisible: boolean) => void;
}

/** Up to this scroll offset, the newest message counts as visible. */
const NEWEST_VISIBLE_OFFSET = 60;
/** New messages don't change the scroll position while older ones are being read. */
const keepPosition = { minIndexForVisible: 0 };

const timeOfDay = (timestamp: number) =>
  getDateFormat({ hour: '2-digit', minute: '2-digit' }).format(timestamp);

/** An inverted list. It starts at the newest message, and older ones are added above without moving the others. */
export function MessageList(props: MessageListProps) {
  const { messages, copies, hasUnread, isNewestVisible, history } = props;
  const { onRetry, onNewestVisibleChange } = props;
  const { primary } = useThemeColors();
  const list = useRef<FlatList<LocalMessage>>(null);
  const newestFirst = useMemo(() => [...messages].reverse(), [messages]);

  const offset = useRef(0);
  function onScroll({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>): void {
    offset.current = nativeEvent.contentOffset.y;
    onNewestVisibleChange(offset.current < NEWEST_VISIBLE_OFFSET);
  }

  // The id of an own message changes when it is confirmed, which must not scroll the list again
  const [newest] = newestFirst;
  const isOwn = newest?.direction === 'sent';
  const newMessageId = isOwn && newest.status === 'confirmed' ? '' : newest?.id;
  const scrollToNewest = () => list.current?.scrollToOffset({ offset: 0, animated: true });
  const followNewest = useEffectEvent(() => {
    if (isOwn || offset.current < NEWEST_VISIBLE_OFFSET) scrollToNewest();
  });
  useEffect(() => {
    if (newMessageId) followNewest();
  }, [newMessageId]);
  useEffect(() => onNewestVisibleChange(true), [onNewestVisibleChange]);

  return (
    <View style={styles.frame}>
      <FlatList
        ref={list}
        inverted
        role="log"
        aria-label="Conversation"
        data={newestFirst}
        maintainVisibleContentPosition={isNewestVisible ? undefined : keepPosition}
        onScroll={onScroll}
        keyExtractor={({ id }) => id}
        initialNumToRender={20}
        keyboardShouldPersistTaps="handled"
        contentContainerStyle={styles.content}
        onEndReached={history.loadOlder}
        onEndReachedThreshold={0.3}
        renderItem={({ item }) => (
          <MessageBubble
            message={item}
            time={timeOfDay(item.timestamp)}
            isOwn={item.direction === 'sent'}
            isCopy={copies.has(item.id)}
            onRetry={onRetry}
          />
        )}
        ListFooterComponent={
          <View style={styles.olderMessages}>
            {history.isLoadingOlder && (
              <ActivityIndicator color={primary} aria-label="Loading older messages" />
            )}
            {history.hasOlderFailed && (
              <RetryNotice
                text="Older messages could not be loaded."
                onRetry={history.retryOlder}
              />
            )}
          </View>
        }
      />
      {hasUnread && !isNewestVisible && (
        <GlassButton
          size="sm"
          icon="arrow-down"
          label="New Message"
          style={styles.newMessageButton}
          onPress={scrollToNewest}
        />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  frame: { flex: 1 },
  newMessageButton: { position: 'absolute', bottom: spacing.sm, alignSelf: 'center' },
  content: { paddingHorizontal: spacing.md, paddingVertical: spacing.sm },
  olderMessages: { minHeight: 36, justifyContent: 'center' },
});
