import { memo } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';

import { AvatarBadge } from '@/components/accounts/avatar/AvatarBadge';
import { CountBadge } from '@/components/ui/content/CountBadge';
import { Icon } from '@/components/ui/Icon';
import { showDialog } from '@/platform/dialogs/dialogs';
import { ContactPicture } from '@/components/names/ContactPicture';
import { formatAddress } from '@/services/network/names/addressDisplay';
import type { MessageThread } from '@/stores/messages/threads';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';
import { SwipeToHide } from '@/components/ui/rows/SwipeToHide';
import { preview } from './threadTexts';

interface ThreadRowProps {
  thread: MessageThread;
  /** A text, so that the row only renders again when it changes. */
  time: string;
  friend?: { ilumoName: string; avatar?: string };
  isHidden: boolean;
  onPress: (friendAddress: string) => void;
  onToggleHidden: (friendAddress: string) => void;
}

export const ThreadRow = memo(function ThreadRow(props: ThreadRowProps) {
  const { thread, time, friend, isHidden, onPress, onToggleHidden } = props;
  const styles = useThemedStyles(createStyles);
  const colors = useThemeColors();
  const { friendAddress, unreadCount } = thread;
  const name = friend?.ilumoName ?? formatAddress(friendAddress);
  const isUnread = unreadCount > 0;
  const labelParts = [
    name,
    isHidden && 'hidden',
    isUnread && `${unreadCount} unread`,
    preview(thread),
  ];
  const toggleHidden = () => onToggleHidden(friendAddress);

  function confirmToggle(): void {
    const action = isHidden ? 'Unhide' : 'Hide';
    showDialog(name, `Do you want to ${action.toLowerCase()} this conversation?`, [
      { text: 'Cancel', style: 'cancel' },
      {
        text: `${action} Conversation`,
        style: isHidden ? 'default' : 'destructive',
        onPress: toggleHidden,
      },
    ]);
  }

  return (
    <SwipeToHide isHidden={isHidden} onToggle={toggleHidden}>
      {(isSwipedOpen) => (
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={[...labelParts, time].filter(Boolean).join(', ')}
          disabled={isSwipedOpen}
          delayLongPress={500}
          onPress={() => onPress(friendAddress)}
          onLongPress={confirmToggle}
          style={({ pressed }) => [styles.row, isHidden && styles.dim, pressed && styles.pressed]}
        >
          <View>
            <ContactPicture address={friendAddress} avatar={friend?.avatar} size={48} />
            {isHidden && (
              <AvatarBadge corner="bottom" diameter={20} color={colors.textMuted}>
                <Icon name="eye-off" size={11} color={colors.background} />
              </AvatarBadge>
            )}
          </View>
          <View style={styles.texts}>
            <View style={styles.line}>
              <Text numberOfLines={1} style={[styles.name, isUnread && styles.unreadName]}>
                {name}
              </Text>
              <Text style={styles.time}>{time}</Text>
            </View>
            <View style={styles.line}>
              <Text numberOfLines={1} style={[styles.preview, isUnread && styles.unreadPreview]}>
                {preview(thread)}
              </Text>
              <CountBadge count={unreadCount} />
            </View>
          </View>
        </Pressable>
      )}
    </SwipeToHide>
  );
});

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    row: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      paddingHorizontal: spacing.md,
      paddingVertical: 12,
    },
    dim: { opacity: 0.7 },
    pressed: { backgroundColor: colors.surfacePressed },
    texts: { flex: 1 },
    line: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
    name: { ...typography.body, flex: 1, fontWeight: '500', color: colors.text },
    unreadName: { fontWeight: '700' },
    time: { ...typography.caption, color: colors.textSecondary },
    preview: { ...typography.bodySmall, flex: 1, color: colors.textSecondary },
    unreadPreview: { fontWeight: '600', color: colors.text },
  });
