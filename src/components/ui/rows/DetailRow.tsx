import type { ReactNode } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';

import { NARROW, useScaledWidth } from '@/components/hooks/useScaledWidth';
import { Icon } from '@/components/ui/Icon';
import { GlassCard } from '@/components/ui/surfaces/GlassCard';
import { monospace } from '@/theme/monospace';
import { largestFittingSize, longestWord } from '@/theme/fittingSize';
import type { Theme } from '@/theme/theme';
import { MAX_LABEL_SCALE, typography } from '@/theme/tokens';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';

/** The padding of the screen and the card, the distance from the value, and the marks beside it. */
const USED_WIDTH = 110;
/** Longer addresses and ids start on a line of their own. */
const MAX_CODE_BESIDE_LABEL = 24;

interface DetailRowProps {
  label: string;
  /** Shown after the label. */
  mark?: ReactNode;
  /** A text or an element. */
  value: ReactNode;
  variant?: 'plain' | 'muted' | 'strong' | 'primary' | 'code';
  /** If missing, a long text wraps and is never truncated. */
  numberOfLines?: number;
  /** Shown after the value. */
  badge?: ReactNode;
  /** Makes the row a button that copies the value. */
  onCopy?: () => void;
  /** The name of that button for screen readers. */
  copyLabel?: string;
}

/** A label with its value on the right, or below it if the text is large or the value a long code. The parent sets the distance between rows. */
export function DetailRow({
  label,
  mark,
  value,
  variant = 'plain',
  numberOfLines,
  badge,
  onCopy,
  copyLabel = `Copy ${label}`,
}: DetailRowProps) {
  const styles = useThemedStyles(createStyles);
  const { primary } = useThemeColors();
  // A word that doesn't fit beside the label would be broken, for example in the middle of a number
  const word = typeof value === 'string' && numberOfLines === undefined ? longestWord(value) : '';
  const fits = largestFittingSize(
    label + word,
    [typography.bodySmall.fontSize],
    useScaledWidth(USED_WIDTH),
  );
  const isLongCode = variant === 'code' && String(value).length > MAX_CODE_BESIDE_LABEL;
  const isNarrow = useScaledWidth() < NARROW || (!fits && !isLongCode);
  const row = [
    styles.row,
    !!mark && styles.centred,
    isNarrow && styles.narrowRow,
    isLongCode && styles.column,
  ];
  const content = (
    <>
      <Text style={[styles.label, isNarrow && styles.narrowLabel]}>{label}</Text>
      {mark}
      <View
        style={[
          styles.end,
          isNarrow ? styles.narrowEnd : styles.fill,
          !!(onCopy || badge) && styles.centred,
        ]}
      >
        {typeof value === 'object' ? (
          <View style={styles.element}>{value}</View>
        ) : (
          <Text
            numberOfLines={numberOfLines}
            style={[
              styles.value,
              styles[variant],
              isLongCode && styles.longCode,
              onCopy && { color: primary },
            ]}
          >
            {value}
          </Text>
        )}
        {badge}
        {onCopy && <Icon name="copy-outline" size={16} color={primary} />}
      </View>
    </>
  );
  if (!onCopy) return <View style={row}>{content}</View>;
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={copyLabel}
      hitSlop={12}
      onPress={onCopy}
      style={({ pressed }) => [row, styles.centred, pressed && styles.pressed]}
    >
      {content}
    </Pressable>
  );
}

interface DetailCardProps {
  title: string;
  /** Shows a small heading in capitals, for pages with many cards. */
  capitals?: boolean;
  children: ReactNode;
}

/** A card with a heading, for detail rows. */
export function DetailCard({ title, capitals, children }: DetailCardProps) {
  const styles = useThemedStyles(createStyles);
  return (
    <GlassCard>
      <View style={styles.card}>
        <Text
          accessibilityRole="header"
          maxFontSizeMultiplier={MAX_LABEL_SCALE}
          style={capitals ? styles.capitals : styles.title}
        >
          {title}
        </Text>
        {children}
      </View>
    </GlassCard>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    card: { gap: spacing.sm + spacing.xs },
    title: { ...typography.body, fontWeight: '600', color: colors.text },
    capitals: {
      ...typography.caption,
      fontWeight: '600',
      textTransform: 'uppercase',
      color: colors.textSecondary,
    },
    row: { flexDirection: 'row', gap: spacing.sm },
    centred: { alignItems: 'center' },
    pressed: { opacity: 0.6 },
    label: { ...typography.bodySmall, flexShrink: 0, maxWidth: '60%', color: colors.textSecondary },
    end: { minWidth: 0, flexDirection: 'row', justifyContent: 'flex-end', gap: spacing.sm },
    fill: { flex: 1 },
    element: { flexShrink: 1, minWidth: 0 },
    value: { ...typography.bodySmall, flexShrink: 1, minWidth: 0, textAlign: 'right' },
    // A value that doesn't fit beside the label gets a line of its own, so that no number is broken
    narrowRow: { flexWrap: 'wrap', rowGap: 0 },
    narrowLabel: { maxWidth: '100%' },
    narrowEnd: { flexGrow: 1, maxWidth: '100%' },
    // A column that may wrap would be as wide as the whole code
    column: { flexDirection: 'column', flexWrap: 'nowrap', gap: 0 },
    longCode: { flexGrow: 1, textAlign: 'left' },
    plain: { color: colors.text },
    muted: { color: colors.textMuted },
    strong: { fontSize: typography.body.fontSize, fontWeight: '700', color: colors.text },
    primary: { fontWeight: '700', color: colors.primary },
    code: { fontFamily: monospace, color: colors.text },
  });
