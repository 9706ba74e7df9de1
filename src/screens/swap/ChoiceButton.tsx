import type { ReactNode } from 'react';
import { Pressable, StyleSheet, Text } from 'react-native';

import { BlurredContainer } from '@/components/ui/surfaces/BlurredContainer';
import type { Theme } from '@/theme/theme';
import { useTheme, useThemedStyles } from '@/theme/useTheme';

interface ChoiceButtonProps {
  label: string;
  /** Shown before the label. */
  icon?: ReactNode;
  /** The border's color while the button is chosen. */
  color: string;
  isChosen: boolean;
  disabled?: boolean;
  onPress: () => void;
}

/** A radio button. Several of them share a row. */
export function ChoiceButton({
  label,
  icon,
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
      style={({ pressed }) => [styles.container, (disabled || pressed) && styles.dimmed]}
    >
      <BlurredContainer
        variant={isChosen ? 'medium' : 'light'}
        borderRadius={borderRadius.md}
        style={[styles.button, isChosen && { borderColor: color }]}
      >
        {icon}
        <Text style={[styles.label, isChosen && styles.chosen]}>{label}</Text>
      </BlurredContainer>
    </Pressable>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    container: { flexGrow: 1 },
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
