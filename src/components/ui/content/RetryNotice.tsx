import { StyleSheet, Text, View } from 'react-native';

import { GlassButton } from '@/components/ui/buttons/GlassButton';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';

/** Beside what is shown but could not be brought up to date. */
export function RetryNotice({ text, onRetry }: { text: string; onRetry: () => void }) {
  const styles = useThemedStyles(createStyles);
  return (
    <View style={styles.notice}>
      <Text accessibilityLiveRegion="polite" style={styles.text}>
        {text}
      </Text>
      <GlassButton variant="secondary" size="sm" label="Try Again" onPress={onRetry} />
    </View>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    notice: { flexDirection: 'row', alignItems: 'center', gap: spacing.md, marginTop: spacing.sm },
    text: { ...typography.bodySmall, flex: 1, color: colors.textSecondary },
  });
