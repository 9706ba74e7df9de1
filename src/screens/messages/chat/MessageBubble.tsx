import { memo, useState } from 'react';
import { ActivityIndicator, Pressable, StyleSheet, Text, View } from 'react-native';

import { Icon } from '@/components/ui/Icon';
import { RoundButton } from '@/components/ui/buttons/RoundButton';
import { messageText } from '@/screens/messages/shared/messageText';
import type { ChatMessage } from '@/services/messaging/types';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';
import { getDateFormat } from '@/utils/dateFormat';
import { MessageDetails } from './MessageDetails';

interface MessageBubbleProps {
  message: ChatMessage;
  isOwn: boolean;
  onRetry?: (message: ChatMessage) => void;
}

const statusLabels = { pending: 'Sending', confirmed: 'Sent', failed: 'Not sent' };

const timeOfDay = (timestamp: number) =>
  getDateFormat({ hour: '2-digit', minute: '2-digit' }).format(timestamp);

/** A message. Pressing it retries a failed one, and shows the details of a confirmed one. */
export const MessageBubble = memo(function MessageBubble(props: MessageBubbleProps) {
  const { message, isOwn, onRetry } = props;
  const { isElsewhere, status, timestamp } = message;
  const text = messageText(message);
  const styles = useThemedStyles(createStyles);
  const colors = useThemeColors();
  const [isOpen, setIsOpen] = useState(false);
  const isConfirmed = status === 'confirmed';
  const hasFailed = isOwn && status === 'failed';
  const canRetry = hasFailed && onRetry !== undefined;
  const color = hasFailed ? '#FFFFFF' : isOwn ? colors.buttonText : colors.text;
  const time = timeOfDay(timestamp);

  return (
    <View style={[styles.message, isOwn && styles.right]}>
      <View style={[styles.line, isOwn && styles.rightLine]}>
        {canRetry && (
          <RoundButton label="Retry" onPress={() => onRetry(message)}>
            <Icon name="refresh" size={22} color={colors.error} />
          </RoundButton>
        )}
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={`${isOwn ? statusLabels[status] : 'Received'}: ${text}, ${time}`}
          aria-expanded={isConfirmed ? isOpen : undefined}
          disabled={!isConfirmed && !canRetry}
          onPress={() => (canRetry ? onRetry(message) : setIsOpen(!isOpen))}
          style={[styles.bubble, isOwn ? styles.own : styles.theirs, hasFailed && styles.failed]}
        >
          <Text style={[styles.content, { color }, isElsewhere && styles.unknownText]}>{text}</Text>
          <View style={styles.footer}>
            <Text style={[styles.time, isOwn && { color }]}>{time}</Text>
            {isOwn && (
              <View style={styles.statusIcon}>
                {status === 'pending' ? (
                  <ActivityIndicator color={color} style={styles.spinner} aria-hidden />
                ) : (
                  <Icon name={hasFailed ? 'alert-circle' : 'checkmark'} size={14} color={color} />
                )}
              </View>
            )}
          </View>
          {hasFailed && (
            <Text style={[styles.hint, { color }]}>
              {canRetry ? 'Failed to send. Tap to retry.' : 'Failed to send.'}
            </Text>
          )}
        </Pressable>
      </View>
      {isOpen && isConfirmed && <MessageDetails message={message} />}
    </View>
  );
});

const createStyles = ({ colors, gradients, spacing, typography }: Theme) =>
  StyleSheet.create({
    message: { alignItems: 'flex-start', gap: spacing.xs, paddingVertical: 3 },
    right: { alignItems: 'flex-end' },
    line: { alignSelf: 'stretch', flexDirection: 'row', alignItems: 'center' },
    rightLine: { justifyContent: 'flex-end' },
    bubble: {
      maxWidth: '80%',
      paddingHorizontal: 12,
      paddingVertical: spacing.sm,
      borderRadius: 18,
      overflow: 'hidden', // a character with many combining accents could cover other messages
    },
    own: { borderBottomRightRadius: 4, backgroundColor: colors.buttonBackground },
    theirs: {
      borderBottomLeftRadius: 4,
      borderWidth: StyleSheet.hairlineWidth,
      borderColor: colors.border,
      backgroundColor: colors.surface,
    },
    failed: { backgroundColor: gradients.danger[1] },
    content: { ...typography.body, lineHeight: 22, fontVariant: [] },
    unknownText: { fontStyle: 'italic', opacity: 0.85 },
    footer: { flexDirection: 'row', alignItems: 'center', justifyContent: 'flex-end', gap: 4 },
    time: { ...typography.caption, fontSize: 11, color: colors.textSecondary },
    // A fixed size, so that the bubble keeps its own when the status changes
    statusIcon: { width: 14, height: 14, alignItems: 'center', justifyContent: 'center' },
    spinner: { transform: [{ scale: 0.6 }] },
    hint: { ...typography.caption, fontStyle: 'italic' },
  });
