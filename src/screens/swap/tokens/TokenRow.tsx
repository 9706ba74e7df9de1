import { Pressable, StyleSheet, Text, View } from 'react-native';

import { NARROW, useScaledWidth } from '@/components/hooks/useScaledWidth';
import { Icon } from '@/components/ui/Icon';
import type { NetworkId } from '@/services/network/networks';
import { withAlpha } from '@/theme/colorMath';
import type { Theme } from '@/theme/theme';
import { MAX_LABEL_SCALE } from '@/theme/tokens';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';
import { formatFixed } from '@/utils/numbers/formatting';
import { SwapTokenIcon } from './SwapTokenIcon';
import type { SwapTokenWithBalance } from './tokenList';

interface TokenRowProps {
  token: SwapTokenWithBalance;
  networkId: NetworkId;
  isSelected: boolean;
  onPress: () => void;
}

/** Shows the id too, because different tokens can have the same symbol. */
export function TokenRow({ token, networkId, isSelected, onPress }: TokenRowProps) {
  const styles = useThemedStyles(createStyles);
  const { primary } = useThemeColors();
  const isNarrow = useScaledWidth() < NARROW;
  const { symbol, name, id, balanceFormatted, usdValue } = token;
  const isHeld = token.balance !== '0';
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={`${symbol}, ${name}, ID: ${id}${token.verified ? ', verified' : ''}${isHeld ? `, ${balanceFormatted} held` : ''}`}
      accessibilityState={{ selected: isSelected }}
      onPress={onPress}
      style={({ pressed }) => [
        styles.row,
        isSelected && styles.selected,
        pressed && styles.pressed,
      ]}
    >
      <SwapTokenIcon token={token} networkId={networkId} size={40} />
      <View style={[styles.texts, !isNarrow && styles.columns]}>
        <View style={!isNarrow && styles.names}>
          <View style={styles.title}>
            <Text numberOfLines={1} style={styles.symbol}>
              {symbol}
            </Text>
            {token.verified && <Icon name="checkmark-circle" size={16} color={primary} />}
          </View>
          <Text numberOfLines={1} style={styles.detail}>
            {name}
          </Text>
          <Text style={styles.id}>ID: {id}</Text>
        </View>
        <View style={isNarrow ? styles.below : styles.holding}>
          <Text
            maxFontSizeMultiplier={MAX_LABEL_SCALE}
            style={isHeld ? styles.amount : styles.detail}
          >
            {isHeld ? balanceFormatted : '-'}
          </Text>
          {Number(usdValue) > 0 && (
            <Text style={styles.detail}>${formatFixed(Number(usdValue), 2)}</Text>
          )}
        </View>
      </View>
      {isSelected && <Icon name="checkmark" size={20} color={primary} />}
    </Pressable>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    row: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing.sm,
      paddingHorizontal: spacing.md,
      paddingVertical: spacing.sm,
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderBottomColor: colors.border,
    },
    selected: { backgroundColor: withAlpha(colors.primary, 0.1) },
    pressed: { backgroundColor: colors.surfacePressed },
    texts: { flex: 1, marginLeft: spacing.xs },
    columns: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
    names: { flex: 1 },
    title: { flexDirection: 'row', alignItems: 'center', gap: spacing.xs },
    symbol: { ...typography.body, flexShrink: 1, fontWeight: '600', color: colors.text },
    detail: { ...typography.bodySmall, color: colors.textSecondary },
    id: { ...typography.caption, color: colors.textSecondary },
    below: { alignItems: 'flex-start' },
    holding: { maxWidth: '60%', alignItems: 'flex-end' },
    amount: { ...typography.bodySmall, fontWeight: '600', textAlign: 'right', color: colors.text },
  });
