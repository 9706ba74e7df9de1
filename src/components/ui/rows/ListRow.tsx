import type { ReactNode } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';

import { NARROW, useScaledWidth } from '@/components/hooks/useScaledWidth';
import { Icon } from '@/components/ui/Icon';
import { monospace } from '@/theme/monospace';
import type { Theme } from '@/theme/theme';
import { MAX_LABEL_SCALE } from '@/theme/tokens';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';

interface ListRowProps {
  picture: ReactNode;
  title: string;
  subtitle?: string;
  /** A third line. */
  caption?: string;
  /** The subtitle is an address or an id. */
  isCode?: boolean;
  /** Shows the texts in full, such as names of accounts. Names that other people have chosen may be very long. */
  wraps?: boolean;
  right?: ReactNode;
  /** Makes the row a button with padding and a chevron. */
  onPress?: () => void;
}

/** A picture with a title and a subtitle beside it. */
export function ListRow({
  picture,
  title,
  subtitle,
  caption,
  isCode = false,
  wraps = false,
  right,
  onPress,
}: ListRowProps) {
  const styles = useThemedStyles(createStyles);
  const { textMuted } = useThemeColors();
  const isNarrow = useScaledWidth() < NARROW;
  const lines = wraps ? undefined : isNarrow ? 2 : 1;
  const content = (
    <>
      {picture}
      <View style={styles.texts}>
        <Text numberOfLines={lines} maxFontSizeMultiplier={MAX_LABEL_SCALE} style={styles.title}>
          {title}
        </Text>
        {subtitle !== undefined && (
          <Text
            numberOfLines={lines}
            maxFontSizeMultiplier={MAX_LABEL_SCALE}
            style={[styles.subtitle, isCode && styles.code]}
          >
            {subtitle}
          </Text>
        )}
        {!!caption && (
          <Text
            numberOfLines={lines}
            maxFontSizeMultiplier={MAX_LABEL_SCALE}
            style={styles.subtitle}
          >
            {caption}
          </Text>
        )}
      </View>
      {right}
    </>
  );
  if (!onPress) return <View style={styles.row}>{content}</View>;
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={[title, subtitle, caption].filter(Boolean).join(', ')}
      onPress={onPress}
      style={({ pressed }) => [styles.row, styles.button, pressed && styles.pressed]}
    >
      {content}
      <Icon name="chevron-forward" size={20} color={textMuted} />
    </Pressable>
  );
}

const createStyles = ({ colors, spacing, borderRadius, typography }: Theme) =>
  StyleSheet.create({
    row: { flexDirection: 'row', alignItems: 'center', gap: spacing.md },
    button: { padding: spacing.sm, borderRadius: borderRadius.md },
    pressed: { backgroundColor: colors.surfacePressed },
    texts: { flex: 1 },
    title: { ...typography.body, fontWeight: '600', color: colors.text },
    subtitle: { ...typography.bodySmall, color: colors.textSecondary },
    code: { fontFamily: monospace },
  });
