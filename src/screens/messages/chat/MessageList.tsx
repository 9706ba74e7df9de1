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
import type { ChatMessage } from '@/services/messaging/types';
import { spacing } from '@/theme/tokens';
import { useThemeColors } from '@/theme/useTheme';
import { MessageBubble } from './MessageBubble';
import type { useHistory } from './useHistory';

interface MessageListProps {
  /** Oldest first. */
  messages: ChatMessage[];
  hasUnread: boolean;
  seesNewest: boolean;
  history: ReturnType<typeof useHistory>;
  onRetry?: (message: ChatMessage) => void;
  /** Whether the newest message is in view. */
  onSeeNewest: (isInView: boolean) => void;
}

const NEAR_THE_END = 60;
/** A message that comes in at the bottom edge moves nobody who reads further up. */
const keepPlace = { minIndexForVisible: 0 };

/** Grows from the bottom edge, so older messages come in above without moving what is being read. */
export function MessageList(props: MessageListProps) {
  const { messages, hasUnread, seesNewest, history, onRetry, onSeeNewest } = props;
  const { primary } = useThemeColors();
  const list = useRef<FlatList<ChatMessage>>(null);
  const newestFirst = useMemo(() => [...messages].reverse(), [messages]);

  const offset = useRef(0);
  function onScroll({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>): void {
    offset.current = nativeEvent.contentOffset.y;
    onSeeNewest(offset.current < NEAR_THE_END);
  }

  // An own message gets another id when it is confirmed, by when its writer may be reading further up
  const [newest] = newestFirst;
  const isOwn = newest?.direction === 'sent';
  const arrival = isOwn && newest.status === 'confirmed' ? '' : newest?.id;
  const showNewest = () => list.current?.scrollToOffset({ offset: 0, animated: true });
  const follow = useEffectEvent(() => {
    if (isOwn || offset.current < NEAR_THE_END) showNewest();
  });
  useEffect(() => {
    if (arrival) follow();
  }, [arrival]);
  useEffect(() => onSeeNewest(true), [onSeeNewest]);

  return (
    <View style={styles.frame}>
      <FlatList
        ref={list}
        inverted
        role="log"
        aria-label="Conversation"
        data={newestFirst}
        maintainVisibleContentPosition={seesNewest ? undefined : keepPlace}
        onScroll={onScroll}
        keyExtractor={({ id }) => id}
        initialNumToRender={20}
        keyboardShouldPersistTaps="handled"
        contentContainerStyle={styles.content}
        onEndReached={history.loadOlder}
        onEndReachedThreshold={0.3}
        renderItem={({ item }) => (
          <MessageBubble message={item} isOwn={item.direction === 'sent'} onRetry={onRetry} />
        )}
        ListFooterComponent={
          <View style={styles.oldestEnd}>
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
      {hasUnread && !seesNewest && (
        <GlassButton
          size="sm"
          icon="arrow-down"
          label="New Message"
          style={styles.news}
          onPress={showNewest}
        />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  frame: { flex: 1 },
  news: { position: 'absolute', bottom: spacing.sm, alignSelf: 'center' },
  content: { paddingHorizontal: spacing.md, paddingVertical: spacing.sm },
  oldestEnd: { minHeight: 36, justifyContent: 'center' },
});
