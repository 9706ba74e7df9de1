import { ActivityIndicator, StyleSheet, View } from 'react-native';

import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';
import { LiveText } from './LiveText';

/** Replaces the content of a page while it is loading. */
export function PageLoading({ text }: { text: string }) {
  const styles = useThemedStyles(createStyles);
  return (
    <View style={styles.notice}>
      <ActivityIndicator size="large" color={useThemeColors().primary} aria-hidden />
      <LiveText style={styles.text}>{text}</LiveText>
    </View>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    notice: {
      alignItems: 'center',
      gap: spacing.md,
      paddingHorizontal: spacing.lg,
      paddingVertical: spacing.xxl,
    },
    text: { ...typography.body, textAlign: 'center', color: colors.textSecondary },
  });
