import { memo, useState } from 'react';
import { ActivityIndicator, Pressable, StyleSheet, Text, View } from 'react-native';

import { Icon, type IconName } from '@/components/ui/Icon';
import { RoundButton } from '@/components/ui/buttons/RoundButton';
import { messageText } from '@/screens/messages/shared/messageText';
import { deliveryStatus, type LocalMessage } from '@/stores/messages/localMessages';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';
import { MessageDetails } from './MessageDetails';

interface MessageBubbleProps {
  message: LocalMessage;
  time: string;
  isOwn: boolean;
  /** Perhaps: another address has sent the same. */
  isCopy?: boolean;
  onRetry?: (message: LocalMessage) => void;
}

interface State {
  label: string;
  /** Undefined while the message is being sent. */
  icon?: IconName;
  hint?: string;
  /** Added to the hint if the message can be sent again. */
  advice?: string;
}

const received: State = { label: 'Received' };
const copied: State = {
  label: 'Received, perhaps a copy',
  hint: 'Perhaps a copy: another address has sent you the same message.',
};
const states: Record<ReturnType<typeof deliveryStatus>, State> = {
  pending: { label: 'Sending' },
  confirmed: { label: 'Sent', icon: 'checkmark' },
  unknown: {
    label: 'Not confirmed yet',
    icon: 'time-outline',
    hint: 'Not confirmed yet.',
    advice: 'Tap to check again.',
  },
  failed: {
    label: 'Not sent',
    icon: 'alert-circle',
    hint: 'Failed to send.',
    advice: 'Tap to retry.',
  },
};

/** A message. Pressing it sends one again that isn't confirmed, and shows the details of a confirmed one. */
export const MessageBubble = memo(function MessageBubble(props: MessageBubbleProps) {
  const { message, time, isOwn, isCopy, onRetry } = props;
  const status = deliveryStatus(message);
  const text = messageText(message);
  const styles = useThemedStyles(createStyles);
  const colors = useThemeColors();
  const [isOpen, setIsOpen] = useState(false);
  const isConfirmed = status === 'confirmed';
  const hasFailed = isOwn && status === 'failed';
  const { label, icon, hint, advice } = isOwn ? states[status] : isCopy ? copied : received;
  const canRetry = advice !== undefined && onRetry !== undefined;
  const color = hasFailed ? '#FFFFFF' : isOwn ? colors.buttonText : colors.text;

  return (
    <View style={[styles.message, isOwn && styles.right]}>
      <View style={[styles.line, isOwn && styles.rightLine]}>
        {canRetry && (
          <RoundButton label="Retry" onPress={() => onRetry(message)}>
            <Icon name="refresh" size={22} color={hasFailed ? colors.error : colors.primary} />
          </RoundButton>
        )}
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={`${label}: ${text}, ${time}`}
          aria-expanded={isConfirmed ? isOpen : undefined}
          disabled={!isConfirmed && !canRetry}
          onPress={() => (canRetry ? onRetry(message) : setIsOpen(!isOpen))}
          style={[styles.bubble, isOwn ? styles.own : styles.theirs, hasFailed && styles.failed]}
        >
          <Text style={[styles.content, { color }, message.isElsewhere && styles.unknownText]}>
            {text}
          </Text>
          <View style={styles.footer}>
            <Text style={[styles.time, isOwn && { color }]}>{time}</Text>
            {isOwn && (
              <View style={styles.statusIcon}>
                {icon ? (
                  <Icon name={icon} size={14} color={color} />
                ) : (
                  <ActivityIndicator color={color} style={styles.spinner} aria-hidden />
                )}
              </View>
            )}
          </View>
          {hint && (
            <Text style={[styles.hint, { color }]}>{canRetry ? `${hint} ${advice}` : hint}</Text>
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
