import type { ReactNode } from 'react';
import { Pressable, StyleSheet, Text } from 'react-native';

import { BlurredContainer } from '@/components/ui/surfaces/BlurredContainer';
import type { Theme } from '@/theme/theme';
import { useTheme, useThemedStyles } from '@/theme/useTheme';

interface ChoiceButtonProps {
  label: string;
  /** Stands before the label. */
  mark?: ReactNode;
  /** Of the border, while it is chosen. */
  color: string;
  isChosen: boolean;
  disabled?: boolean;
  onPress: () => void;
}

/** One of a few alternatives in a row. */
export function ChoiceButton({
  label,
  mark,
  color,
  isChosen,
  disabled,
  onPress,
}: ChoiceButtonProps) {
  const styles = useThemedStyles(createStyles);
  const { borderRadius } = useTheme().theme;
  return (
    <Pressable
      accessibilityRole="radio"
      aria-checked={isChosen}
      disabled={disabled}
      onPress={onPress}
      style={({ pressed }) => [styles.whole, (disabled || pressed) && styles.dimmed]}
    >
      <BlurredContainer
        variant={isChosen ? 'medium' : 'light'}
        borderRadius={borderRadius.md}
        style={[styles.button, isChosen && { borderColor: color }]}
      >
        {mark}
        <Text style={[styles.label, isChosen && styles.chosen]}>{label}</Text>
      </BlurredContainer>
    </Pressable>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    whole: { flexGrow: 1 }, // the width of its part of the row
    button: {
      minHeight: 44,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'center',
      gap: spacing.sm,
      borderWidth: 1.5,
      borderColor: colors.border,
    },
    dimmed: { opacity: 0.5 },
    label: { ...typography.bodySmall, color: colors.textSecondary },
    chosen: { fontWeight: '700', color: colors.text },
  });
