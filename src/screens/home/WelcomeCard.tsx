import { StyleSheet, Text, View } from 'react-native';

import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { GlassCard } from '@/components/ui/surfaces/GlassCard';
import { Icon } from '@/components/ui/Icon';
import type { Theme } from '@/theme/theme';
import { MAX_LABEL_SCALE } from '@/theme/tokens';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';

/** Shown instead of the balance if the wallet has no accounts. */
export function WelcomeCard({ onStart }: { onStart: () => void }) {
  const styles = useThemedStyles(createStyles);
  const { primary } = useThemeColors();
  return (
    <GlassCard padding="lg">
      <View style={styles.content}>
        <Icon name="wallet-outline" size={64} color={primary} />
        <Text
          accessibilityRole="header"
          maxFontSizeMultiplier={MAX_LABEL_SCALE}
          style={styles.title}
        >
          Welcome to Zun Wallet
        </Text>
        <Text style={styles.text}>
          Set up an account to access all wallet features including sending, receiving, and managing
          your assets.
        </Text>
        <GlassButton label="Get Started" size="lg" fullWidth onPress={onStart} />
      </View>
    </GlassCard>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    content: { alignItems: 'center', gap: spacing.md, paddingVertical: spacing.md },
    title: { ...typography.heading2, textAlign: 'center', color: colors.text },
    text: { ...typography.body, textAlign: 'center', color: colors.textSecondary },
  });
