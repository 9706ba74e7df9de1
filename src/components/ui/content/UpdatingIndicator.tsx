import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';

import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';

/** Shown with content that is being refreshed. */
export function UpdatingIndicator({ text }: { text?: string }) {
  const styles = useThemedStyles(createStyles);
  const { textMuted } = useThemeColors();
  return (
    <View style={styles.line}>
      {/* Screen readers would say the text twice */}
      <View aria-hidden={!!text}>
        <ActivityIndicator size="small" color={textMuted} accessibilityLabel="Updating" />
      </View>
      {text && <Text style={styles.text}>{text}</Text>}
    </View>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    line: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
    text: { ...typography.caption, color: colors.textMuted },
  });
