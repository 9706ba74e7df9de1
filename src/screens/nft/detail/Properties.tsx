/*
 * Lists an NFT's properties as wrapping chips, each with a name above its value, and renders
 * nothing at all if there are none. The metadata may hold any number of properties of any length,
 * so both the number of chips and the text in each are limited, and a last line counts those left
 * out.
 */
import { StyleSheet, Text, View } from 'react-native';

import { GlassCard } from '@/components/ui/surfaces/GlassCard';
import { NFTService } from '@/services/nft/NFTService';
import type { NFTToken } from '@/services/nft/types';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';
import { formatNumber } from '@/utils/numbers/formatting';
import { quoteText } from '@/utils/sanitizeText';

/** More than fits on the lines of a value. */
const MAX_VALUE_LENGTH = 200;
/** Rendering more would take too long. */
const MAX_PROPERTIES = 60;

/** The properties in the NFT's metadata. */
export function Properties({ nft }: { nft: NFTToken }) {
  const styles = useThemedStyles(createStyles);
  // With 75 properties, 60 chips are drawn and the last line reads "and 15 more"; with exactly 60
  // that line is absent. The index serves as the React key, so two properties of the same name
  // don't clash.
  const properties = NFTService.formatProperties(nft);
  // Returning before the card is built avoids a title with nothing under it.
  if (properties.length === 0) return null;
  return (
    <GlassCard>
      <Text accessibilityRole="header" style={styles.title}>
        Properties
      </Text>
      <View style={styles.chips}>
        {properties.slice(0, MAX_PROPERTIES).map(({ key, value }, index) => (
          <View key={index} accessible style={styles.chip}>
            <Text numberOfLines={1} style={styles.key}>
              {quoteText(key)}
            </Text>
            <Text numberOfLines={4} style={styles.value}>
              {quoteText(value, MAX_VALUE_LENGTH)}
            </Text>
          </View>
        ))}
      </View>
      {properties.length > MAX_PROPERTIES && (
        <Text style={styles.rest}>and {formatNumber(properties.length - MAX_PROPERTIES)} more</Text>
      )}
    </GlassCard>
  );
}

/**
 * A chip grows with its text up to the full width of the row, where the line limits of key and
 * value cut it off.
 */
const createStyles = ({ colors, spacing, borderRadius, typography }: Theme) =>
  StyleSheet.create({
    title: { ...typography.body, marginBottom: spacing.sm, fontWeight: '600', color: colors.text },
    chips: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.sm },
    chip: {
      maxWidth: '100%',
      paddingVertical: spacing.sm,
      paddingHorizontal: spacing.md,
      borderRadius: borderRadius.md,
      backgroundColor: colors.surfacePressed,
    },
    key: { ...typography.caption, color: colors.textSecondary },
    value: { ...typography.bodySmall, fontWeight: '600', color: colors.text },
    rest: { ...typography.bodySmall, marginTop: spacing.sm, color: colors.textSecondary },
  });
