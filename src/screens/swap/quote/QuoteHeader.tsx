import { ActivityIndicator, Pressable, StyleSheet, Text, View } from 'react-native';

import { Icon } from '@/components/ui/Icon';
import { percentText } from '@/screens/swap/swapTexts';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';

export interface QuoteHeaderProps {
  loading: boolean;
  /** Percent. */
  slippage: number;
  onRefresh: () => void;
  onSlippagePress: () => void;
}

export function QuoteHeader({ loading, slippage, onRefresh, onSlippagePress }: QuoteHeaderProps) {
  const styles = useThemedStyles(createStyles);
  const { primary } = useThemeColors();
  const button = {
    accessibilityRole: 'button',
    disabled: loading,
    hitSlop: 4,
    style: ({ pressed }: { pressed: boolean }) => [styles.button, pressed && styles.pressed],
  } as const;
  return (
    <View style={styles.header}>
      <Text accessibilityRole="header" style={styles.title}>
        Quote
      </Text>
      <Pressable
        {...button}
        accessibilityLabel={`Slippage tolerance ${percentText(slippage)}`}
        onPress={onSlippagePress}
      >
        <Icon name="settings-outline" size={16} color={primary} />
        <Text style={styles.slippage}>{percentText(slippage)}</Text>
      </Pressable>
      <Pressable {...button} accessibilityLabel="Refresh quote" onPress={onRefresh}>
        {loading ? (
          <ActivityIndicator size="small" color={primary} />
        ) : (
          <Icon name="refresh" size={18} color={primary} />
        )}
      </Pressable>
    </View>
  );
}

const createStyles = ({ colors, spacing, borderRadius, typography }: Theme) =>
  StyleSheet.create({
    header: {
      flexDirection: 'row',
      flexWrap: 'wrap',
      alignItems: 'center',
      justifyContent: 'flex-end',
      gap: spacing.sm,
    },
    title: { ...typography.body, flexGrow: 1, fontWeight: '600', color: colors.text },
    button: {
      minWidth: 36,
      minHeight: 36,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'center',
      gap: spacing.xs,
      paddingHorizontal: spacing.sm,
      borderRadius: borderRadius.pill,
      backgroundColor: colors.surfacePressed,
    },
    pressed: { opacity: 0.6 },
    slippage: { ...typography.bodySmall, fontWeight: '600', color: colors.text },
  });
