import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';
import { formatUpdateTime } from '@/components/assets/formatUpdateTime';
import { useScaledWidth } from '@/components/hooks/useScaledWidth';
import { useTakesLong } from '@/components/hooks/useTakesLong';
import { GlassCard } from '@/components/ui/surfaces/GlassCard';
import type { ReceiveRouteParams } from '@/navigation/routes';
import { largestFittingSize } from '@/theme/fittingSize';
import type { Theme } from '@/theme/theme';
import { MAX_LABEL_SCALE, typography } from '@/theme/tokens';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';
import { useReceivedBalance } from './useReceivedBalance';

/**
 * The account's balance of what it receives. The last known amount stays visible while it is being refreshed. The
 * caption says how old it is, always on one line, because the QR code below must not move while it is being scanned.
 */
export function BalanceCard(received: ReceiveRouteParams) {
  const styles = useThemedStyles(createStyles);
  const { primary } = useThemeColors();
  const { account, text, isKnown, updatedAt, isCurrent, isUpdating, isLoading } =
    useReceivedBalance(received);
  const takesLong = useTakesLong(isUpdating);
  // If not even the smallest size fits, the amount wraps
  const width = useScaledWidth(HORIZONTAL_PADDING, MAX_LABEL_SCALE);
  const fontSize = largestFittingSize(text, amountSizes, width);
  if (!account) return null;

  let caption = 'Current Balance';
  if (isUpdating && (takesLong || !isCurrent)) caption = 'Updating...';
  else if (!isCurrent && isKnown)
    caption = `Last known${updatedAt ? `, ${formatUpdateTime(updatedAt)}` : ''}`;
  return (
    <GlassCard style={styles.card}>
      {isKnown || !isLoading ? (
        <>
          <Text numberOfLines={1} maxFontSizeMultiplier={MAX_LABEL_SCALE} style={styles.caption}>
            {caption}
          </Text>
          <Text
            maxFontSizeMultiplier={MAX_LABEL_SCALE}
            style={[styles.amount, { fontSize: fontSize ?? amountSizes.at(-1) }]}
          >
            {text}
          </Text>
        </>
      ) : (
        <View style={styles.loading}>
          <ActivityIndicator color={primary} />
          <Text style={styles.caption}>Loading wallet...</Text>
        </View>
      )}
    </GlassCard>
  );
}

const amountSizes = [typography.heading3.fontSize, typography.bodySmall.fontSize];
/** Of the screen and the card, left and right together. */
const HORIZONTAL_PADDING = 68;

const createStyles = ({ colors, spacing, typography }: Theme) => {
  const height = typography.bodySmall.lineHeight + typography.heading3.lineHeight;
  return StyleSheet.create({
    card: { width: '100%' },
    loading: {
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'center',
      gap: spacing.sm,
      height,
    },
    caption: { ...typography.bodySmall, textAlign: 'center', color: colors.textSecondary },
    amount: { ...typography.heading3, textAlign: 'center', color: colors.text },
  });
};
