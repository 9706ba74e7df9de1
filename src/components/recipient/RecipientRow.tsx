import type { ReactNode } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { Icon } from '@/components/ui/Icon';
import { formatAddress } from '@/services/network/names/addressDisplay';
import { monospace } from '@/theme/monospace';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';

interface RecipientRowProps {
  picture: ReactNode;
  title: string;
  address: string;
  onPress: () => void;
}

/** Somebody who can be paid. */
export function RecipientRow({ picture, title, address, onPress }: RecipientRowProps) {
  const styles = useThemedStyles(createStyles);
  const { textMuted } = useThemeColors();
  const short = formatAddress(address);
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={`${title}, ${short}`}
      onPress={onPress}
      style={({ pressed }) => [styles.row, pressed && styles.pressed]}
    >
      {picture}
      <View style={styles.texts}>
        <Text numberOfLines={1} style={styles.title}>
          {title}
        </Text>
        <Text style={styles.address}>{short}</Text>
      </View>
      <Icon name="chevron-forward" size={20} color={textMuted} />
    </Pressable>
  );
}

const createStyles = ({ colors, spacing, borderRadius, typography }: Theme) =>
  StyleSheet.create({
    row: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing.md,
      padding: spacing.sm,
      borderRadius: borderRadius.md,
    },
    pressed: { backgroundColor: colors.surfacePressed },
    texts: { flex: 1 },
    title: { ...typography.body, fontWeight: '600', color: colors.text },
    address: { ...typography.caption, fontFamily: monospace, color: colors.textSecondary },
  });
