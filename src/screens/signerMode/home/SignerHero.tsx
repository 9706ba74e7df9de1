/*
 * Draws a card with a pulsing icon, a heading and a two-line reminder to keep the device offline.
 * It takes no props and holds no state; the colours and text styles come from the current theme.
 */
import { StyleSheet, Text, View } from 'react-native';

import { GlassCard } from '@/components/ui/surfaces/GlassCard';
import { PulsingIcon } from '@/components/ui/content/PulsingIcon';
import type { Theme } from '@/theme/theme';
import { MAX_LABEL_SCALE } from '@/theme/tokens';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';

export function SignerHero() {
  const styles = useThemedStyles(createStyles);
  // One colour feeds both the card's glow and the icon, so the two match in every theme.
  const { warning } = useThemeColors();
  return (
    <GlassCard borderGlow glowColor={warning}>
      <View style={styles.content}>
        <PulsingIcon name="shield-checkmark" color={warning} scale={1.08} duration={1500} />
        <Text
          accessibilityRole="header"
          maxFontSizeMultiplier={MAX_LABEL_SCALE}
          style={styles.title}
        >
          Air-gapped Signer
        </Text>
        <Text style={styles.text}>
          {'Offline transaction signing device.\nKeep this device disconnected from the internet.'}
        </Text>
      </View>
    </GlassCard>
  );
}

/**
 * Read when the component renders, by which time the module has finished loading, so it can be
 * declared below its use.
 */
const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    content: { alignItems: 'center', gap: spacing.sm },
    title: { ...typography.heading2, textAlign: 'center', color: colors.text },
    text: { ...typography.bodySmall, textAlign: 'center', color: colors.textSecondary },
  });
