import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';

import { LiveText } from './LiveText';
import type { Theme } from '@/theme/theme';
import { MAX_LABEL_SCALE } from '@/theme/tokens';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';
import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { Icon, type IconName } from '@/components/ui/Icon';

interface PageNoticeProps {
  icon: IconName;
  iconColor?: string;
  title?: string;
  text: string;
  /** Adds a button to try again. */
  onRetry?: () => void;
  /** Shown below the text. */
  children?: ReactNode;
}

/** Replaces the content of a page that is empty or could not be loaded. Always near the top, where a keyboard can't cover it. */
export function PageNotice({ icon, iconColor, title, text, onRetry, children }: PageNoticeProps) {
  const styles = useThemedStyles(createStyles);
  const { textMuted } = useThemeColors();
  return (
    <View style={styles.notice}>
      <Icon name={icon} size={64} color={iconColor ?? textMuted} />
      {title && (
        <Text
          accessibilityRole="header"
          maxFontSizeMultiplier={MAX_LABEL_SCALE}
          style={styles.title}
        >
          {title}
        </Text>
      )}
      <LiveText maxFontSizeMultiplier={MAX_LABEL_SCALE} style={styles.text}>
        {text}
      </LiveText>
      {onRetry && <GlassButton variant="secondary" label="Try Again" onPress={onRetry} />}
      {children}
    </View>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    notice: {
      alignItems: 'center',
      gap: spacing.sm,
      paddingHorizontal: spacing.lg,
      paddingVertical: spacing.xxl,
    },
    title: { ...typography.heading3, textAlign: 'center', color: colors.text },
    text: {
      ...typography.body,
      marginBottom: spacing.sm,
      textAlign: 'center',
      color: colors.textSecondary,
    },
  });
