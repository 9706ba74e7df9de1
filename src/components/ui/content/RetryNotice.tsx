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
    // On a narrow phone the button is on its own line
    notice: {
      flexDirection: 'row',
      flexWrap: 'wrap',
      alignItems: 'center',
      columnGap: spacing.md,
      rowGap: spacing.sm,
      marginTop: spacing.sm,
    },
    text: { ...typography.bodySmall, flexGrow: 1, flexBasis: 160, color: colors.textSecondary },
  });
