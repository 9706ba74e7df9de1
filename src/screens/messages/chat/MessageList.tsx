import { useEffect, useMemo, useRef } from 'react';
import { ActivityIndicator, FlatList, StyleSheet, View } from 'react-native';

import { RetryNotice } from '@/components/ui/content/RetryNotice';
import type { ChatMessage } from '@/services/messaging/types';
import { spacing } from '@/theme/tokens';
import { useThemeColors } from '@/theme/useTheme';
import { MessageBubble } from './MessageBubble';
import type { useHistory } from './useHistory';

interface MessageListProps {
  /** Oldest first. */
  messages: ChatMessage[];
  history: ReturnType<typeof useHistory>;
  onRetry?: (message: ChatMessage) => void;
}

/** Grows from the bottom edge, so older messages come in above without moving what is being read. */
export function MessageList({ messages, history, onRetry }: MessageListProps) {
  const { primary } = useThemeColors();
  const list = useRef<FlatList<ChatMessage>>(null);
  const newestFirst = useMemo(() => [...messages].reverse(), [messages]);

  // An own message gets another id when it is confirmed, by when its writer may be reading further up
  const [newest] = newestFirst;
  const arrival = newest?.direction === 'sent' && newest.status === 'confirmed' ? '' : newest?.id;
  useEffect(() => {
    if (arrival) list.current?.scrollToOffset({ offset: 0, animated: true });
  }, [arrival]);

  return (
    <FlatList
      ref={list}
      inverted
      role="log"
      aria-label="Conversation"
      data={newestFirst}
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
            <RetryNotice text="Older messages could not be loaded." onRetry={history.retryOlder} />
          )}
        </View>
      }
    />
  );
}

const styles = StyleSheet.create({
  content: { paddingHorizontal: spacing.md, paddingVertical: spacing.sm },
  oldestEnd: { minHeight: 36, justifyContent: 'center' },
});
