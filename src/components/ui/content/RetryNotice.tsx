import { StyleSheet, View } from 'react-native';

import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { LiveText } from './LiveText';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';

/** Shown with content that could not be refreshed. Without `onRetry` it has no button. */
export function RetryNotice({ text, onRetry }: { text: string; onRetry?: () => void }) {
  const styles = useThemedStyles(createStyles);
  return (
    <View style={styles.notice}>
      <LiveText style={styles.text}>{text}</LiveText>
      {onRetry && <GlassButton variant="secondary" size="sm" label="Try Again" onPress={onRetry} />}
    </View>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    notice: { flexDirection: 'row', alignItems: 'center', gap: spacing.md, marginTop: spacing.sm },
    text: { ...typography.bodySmall, flex: 1, color: colors.textSecondary },
  });
