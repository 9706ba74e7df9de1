import type { ReactNode } from 'react';
import { StyleSheet, Text } from 'react-native';
import { BlurredContainer } from '@/components/ui/surfaces/BlurredContainer';
import type { Theme } from '@/theme/theme';
import { MAX_LABEL_SCALE } from '@/theme/tokens';
import { useTheme, useThemedStyles } from '@/theme/useTheme';

/** A titled section of a form. */
export function FormBlock({ title, children }: { title: string; children: ReactNode }) {
  const styles = useThemedStyles(createStyles);
  const { borderRadius } = useTheme().theme;
  return (
    <BlurredContainer variant="light" borderRadius={borderRadius.lg} style={styles.block}>
      <Text numberOfLines={2} maxFontSizeMultiplier={MAX_LABEL_SCALE} style={styles.title}>
        {title}
      </Text>
      {children}
    </BlurredContainer>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    block: { gap: spacing.xs, paddingHorizontal: spacing.md, paddingVertical: spacing.sm },
    title: { ...typography.bodySmall, fontWeight: '600', color: colors.textSecondary },
  });
