import { Pressable, StyleSheet, Text, View } from 'react-native';

import { ModalCard } from '@/components/signing/card/ModalCard';
import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { Icon } from '@/components/ui/Icon';
import { ListRow } from '@/components/ui/rows/ListRow';
import { messageFeeText } from '@/screens/messages/shared/messageFeeText';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';

const items = [
  {
    icon: 'lock-closed',
    color: 'success',
    title: 'End-to-End Encrypted',
    text: 'Messages are encrypted before being sent. Only you and the recipient can read them.',
  },
  {
    icon: 'cube',
    color: 'primary',
    title: 'Blockchain Powered',
    text: 'Each message is a transaction on the Zun blockchain. Messages are permanent and cannot be deleted.',
  },
  {
    icon: 'wallet',
    color: 'warning',
    get title() {
      return `Transaction Fee: ${messageFeeText()}`;
    },
    text: 'A small network fee is charged for each message you send. This fee goes to network validators.',
  },
  {
    icon: 'eye-off',
    color: 'textMuted',
    title: 'Metadata is Visible',
    text: 'While message content is encrypted, sender/receiver addresses and timestamps are visible on-chain.',
  },
] as const;

export function MessagingInfoModal({
  visible,
  onClose,
}: {
  visible: boolean;
  onClose: () => void;
}) {
  const styles = useThemedStyles(createStyles);
  const colors = useThemeColors();
  if (!visible) return null;
  return (
    <ModalCard onRequestClose={onClose} closesOutside>
      <View style={styles.content}>
        <View style={styles.header}>
          <Text accessibilityRole="header" style={styles.title}>
            How Messaging Works
          </Text>
          <Pressable role="button" aria-label="Close" hitSlop={12} onPress={onClose}>
            <Icon name="close" size={24} color={colors.textMuted} />
          </Pressable>
        </View>
        {items.map(({ icon, color, title, text }) => (
          <ListRow
            key={title}
            picture={<Icon name={icon} size={24} color={colors[color]} />}
            title={title}
            subtitle={text}
            wraps
          />
        ))}
        <GlassButton label="Got it" onPress={onClose} fullWidth />
      </View>
    </ModalCard>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    content: { alignSelf: 'stretch', gap: spacing.md, paddingVertical: spacing.sm },
    header: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
    title: { ...typography.heading3, flex: 1, color: colors.text },
  });
