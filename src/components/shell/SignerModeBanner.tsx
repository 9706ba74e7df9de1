import { StyleSheet, Text } from 'react-native';
import { FadeInDown } from 'react-native-reanimated';

import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';
import { EnteringView } from '@/components/ui/motion/EnteringView';
import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { GlassCard } from '@/components/ui/surfaces/GlassCard';
import { PulsingIcon } from '@/components/ui/content/PulsingIcon';

/** For the home screen of a phone in signer mode. */
export function SignerModeBanner({ onScanPress }: { onScanPress: () => void }) {
  const styles = useThemedStyles(createStyles);
  const { warning } = useThemeColors();
  return (
    <EnteringView entering={FadeInDown.duration(400)}>
      <GlassCard variant="medium" borderGlow glowColor={warning}>
        <PulsingIcon name="shield-checkmark" color={warning} scale={1.05} duration={1200} />
        <Text accessibilityRole="header" style={styles.title}>
          Signing Mode
        </Text>
        <Text style={styles.subtitle}>Air-gapped transaction signing</Text>
        <GlassButton
          fullWidth
          icon="scan-outline"
          label="Scan Signing Request"
          onPress={onScanPress}
        />
      </GlassCard>
    </EnteringView>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    title: { ...typography.heading3, marginTop: spacing.sm, color: colors.text },
    subtitle: { ...typography.bodySmall, marginBottom: spacing.md, color: colors.textSecondary },
  });
