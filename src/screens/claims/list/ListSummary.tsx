/*
 * Renders the summary parts for a list of claimable tokens: a card of counts, a button that
 * toggles the hidden entries, and a pulsing banner for a claim whose status is being updated. The
 * visible and hidden numbers come from hooks of the claimable store, while the claimable number is
 * passed in by the caller. Pressing the button changes the store, whose new state then sets the
 * button's text and icons.
 */
import { ActivityIndicator, Pressable, StyleSheet, Text, View } from 'react-native';
import Animated, { useAnimatedStyle } from 'react-native-reanimated';

import { Icon } from '@/components/ui/Icon';
import { GlassCard } from '@/components/ui/surfaces/GlassCard';
import { LiveText } from '@/components/ui/content/LiveText';
import { usePulse } from '@/components/ui/motion/usePulse';
import {
  useClaimableStore,
  useHiddenClaimableCount,
  useShowHiddenApprovals,
  useVisibleClaimableCount,
} from '@/stores/claimableStore';
import type { Theme } from '@/theme/theme';
import { MAX_LABEL_SCALE } from '@/theme/tokens';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';

export function Counts({ claimable }: { claimable: number }) {
  const styles = useThemedStyles(createStyles);
  const hidden = useHiddenClaimableCount();
  // The order of the keys is the order of the columns. Spreading false adds nothing, so the Hidden
  // column exists only above zero: 5 visible, 3 claimable and 0 hidden give two columns of equal
  // width.
  const counts = {
    Available: useVisibleClaimableCount(),
    Claimable: claimable,
    ...(hidden > 0 && { Hidden: hidden }),
  };
  return (
    <GlassCard>
      <View style={styles.counts}>
        {Object.entries(counts).map(([label, count]) => (
          <View key={label} accessible aria-label={`${count} ${label}`} style={styles.count}>
            <Text maxFontSizeMultiplier={MAX_LABEL_SCALE} style={styles.number}>
              {count}
            </Text>
            <Text maxFontSizeMultiplier={MAX_LABEL_SCALE} style={styles.text}>
              {label}
            </Text>
          </View>
        ))}
      </View>
    </GlassCard>
  );
}

export function HiddenToggle() {
  const styles = useThemedStyles(createStyles);
  const { textSecondary } = useThemeColors();
  const count = useHiddenClaimableCount();
  const isShown = useShowHiddenApprovals();
  // This return must stay below the hooks, because React needs the same hooks in the same order
  // when the count goes from 0 to 1.
  if (count === 0) return null;
  // For 3 entries this reads "3 hidden", or "Showing 3 hidden" once they are shown.
  const label = `${isShown ? 'Showing ' : ''}${count} hidden`;
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      aria-expanded={isShown}
      onPress={() => useClaimableStore.getState().toggleShowHidden()}
      style={styles.line}
    >
      <Icon name={isShown ? 'eye' : 'eye-off'} size={16} color={textSecondary} />
      <Text style={styles.text}>{label}</Text>
      <Icon name={isShown ? 'chevron-up' : 'chevron-down'} size={16} color={textSecondary} />
    </Pressable>
  );
}

export function PendingBanner() {
  const styles = useThemedStyles(createStyles);
  const { primary } = useThemeColors();
  const opacity = usePulse(1, 0.4, 800);
  // The shared value is read inside the animated style, so the banner fades without being rendered
  // again.
  const pulse = useAnimatedStyle(() => ({ opacity: opacity.get() }));
  return (
    <Animated.View style={[styles.line, pulse]}>
      <ActivityIndicator size="small" color={primary} />
      <LiveText style={[styles.text, styles.beside]}>Updating claim status...</LiveText>
    </Animated.View>
  );
}

/**
 * The flexShrink of beside lets a long or enlarged text wrap next to the spinner instead of
 * running out of the row.
 */
const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    counts: { flexDirection: 'row' },
    count: { flex: 1, alignItems: 'center' },
    number: { ...typography.heading2, color: colors.text },
    text: { ...typography.bodySmall, color: colors.textSecondary },
    beside: { flexShrink: 1 },
    line: {
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'center',
      gap: spacing.sm,
      minHeight: 44,
    },
  });
