import { Pressable, StyleSheet, Text } from 'react-native';

import { NARROW, useScaledWidth } from '@/components/hooks/useScaledWidth';
import { Icon } from '@/components/ui/Icon';
import type { NetworkId } from '@/services/network/networks';
import type { SwapToken } from '@/services/swap/types';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';
import { SwapTokenIcon } from './SwapTokenIcon';

interface TokenButtonProps {
  /** For screen readers: which of the two tokens the button selects. */
  label: string;
  token?: SwapToken;
  networkId: NetworkId;
  disabled: boolean;
  onPress: () => void;
}

export function TokenButton({ label, token, networkId, disabled, onPress }: TokenButtonProps) {
  const styles = useThemedStyles(createStyles);
  const { textSecondary } = useThemeColors();
  const isNarrow = useScaledWidth() < NARROW;
  const text = token ? token.symbol || `#${token.id}` : 'Select';
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={`${label}: ${text}`}
      disabled={disabled}
      onPress={onPress}
      style={({ pressed }) => [
        styles.button,
        isNarrow && styles.fullWidth,
        pressed && styles.pressed,
      ]}
    >
      {token && <SwapTokenIcon token={token} networkId={networkId} size={24} />}
      <Text numberOfLines={1} style={styles.symbol}>
        {text}
      </Text>
      <Icon name="chevron-down" size={16} color={textSecondary} />
    </Pressable>
  );
}

const createStyles = ({ colors, spacing, borderRadius, typography }: Theme) =>
  StyleSheet.create({
    button: {
      maxWidth: '55%',
      marginLeft: 'auto',
      minHeight: 44,
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing.xs,
      paddingHorizontal: spacing.sm,
      borderRadius: borderRadius.pill,
      borderWidth: 1,
      borderColor: colors.border,
    },
    fullWidth: { maxWidth: '100%' },
    pressed: { backgroundColor: colors.surfacePressed },
    symbol: {
      ...typography.body,
      flexShrink: 1,
      marginLeft: spacing.xs,
      fontWeight: '600',
      color: colors.text,
    },
  });
