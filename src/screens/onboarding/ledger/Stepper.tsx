/*
 * Shows a labelled number between a minus and a plus button. It doesn't store the number: a press
 * works out the next one from `value` and gives it to `onChange`, and the display changes when the
 * caller passes it back. There is a lower limit but no upper one.
 */
import { Pressable, StyleSheet, Text, View } from 'react-native';

import { Icon } from '@/components/ui/Icon';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';

interface StepperProps {
  label: string;
  value: number;
  /**
   * At this value or below it, the minus button is disabled. With a minimum and a step of 1, a
   * press at 2 leads to 1 and there it ends.
   */
  min: number;
  step: number;
  disabled: boolean;
  onChange: (value: number) => void;
}

/** A number between two buttons that change it. */
export function Stepper({ label, value, min, step, disabled, onChange }: StepperProps) {
  const styles = useThemedStyles(createStyles);
  // A step larger than what is left stops at 0: value 3 with step 5 gives max(0, -2), which is 0.
  const change = (difference: number) => onChange(Math.max(0, value + difference));
  return (
    <View style={styles.whole}>
      <Text style={styles.label}>{label}</Text>
      <View style={styles.row}>
        <StepButton
          icon="remove"
          label={`Decrease ${label}`}
          disabled={disabled || value <= min}
          onPress={() => change(-step)}
        />
        <Text accessibilityLabel={`${label}: ${value}`} style={styles.value}>
          {value}
        </Text>
        <StepButton
          icon="add"
          label={`Increase ${label}`}
          disabled={disabled}
          onPress={() => change(step)}
        />
      </View>
    </View>
  );
}

interface StepButtonProps {
  icon: 'add' | 'remove';
  label: string;
  disabled: boolean;
  onPress: () => void;
}

/**
 * The label is what a screen reader says, such as 'Decrease Start Index', since the icon has no
 * text.
 */
function StepButton({ icon, label, disabled, onPress }: StepButtonProps) {
  const styles = useThemedStyles(createStyles);
  const { primary } = useThemeColors();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      disabled={disabled}
      hitSlop={4}
      onPress={onPress}
      style={({ pressed }) => [
        styles.button,
        pressed && styles.pressed,
        disabled && styles.disabled,
      ]}
    >
      <Icon name={icon} size={20} color={primary} />
    </Pressable>
  );
}

/**
 * Half of this as radius makes the button a circle. With a `hitSlop` of 4 on each side, the touch
 * area is 36 + 2 × 4 = 44 wide and high.
 */
const BUTTON = 36;

/**
 * `flex: 1` on `whole` lets steppers side by side share the width equally. `disabled` comes after
 * `pressed` in the button's style array, so its opacity wins if both apply.
 */
const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    whole: { flex: 1, gap: spacing.sm },
    label: { ...typography.bodySmall, textAlign: 'center', color: colors.textSecondary },
    row: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
    button: {
      width: BUTTON,
      height: BUTTON,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: BUTTON / 2,
      backgroundColor: colors.surfacePressed,
    },
    pressed: { opacity: 0.6 },
    disabled: { opacity: 0.35 },
    value: { ...typography.body, fontWeight: '600', color: colors.text },
  });
