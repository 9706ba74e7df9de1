import { useRef } from 'react';
import { Pressable, StyleSheet, Text } from 'react-native';
import type { Theme } from '@/theme/theme';
import { useTheme, useThemedStyles } from '@/theme/useTheme';
import { Icon, type IconName } from '@/components/ui/Icon';

interface PinKeyProps {
  label: string;
  icon?: IconName;
  size: number;
  disabled: boolean;
  onEnter: () => void;
}

/**
 * Answers when the finger comes down, not when it leaves: it feels immediate, and no digit is lost when the
 * next finger is faster than the last one lifts.
 */
export function PinKey({ label, icon, size, disabled, onEnter }: PinKeyProps) {
  const { colors } = useTheme().theme;
  const styles = useThemedStyles(createStyles);
  const wasEntered = useRef(false);

  const onPressIn = () => {
    wasEntered.current = true;
    onEnter();
  };
  // Screen readers press without a finger
  const onPress = () => {
    if (!wasEntered.current) onEnter();
    wasEntered.current = false;
  };

  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      accessibilityState={{ disabled }}
      disabled={disabled}
      onPressIn={onPressIn}
      onPress={onPress}
      style={({ pressed }) => [
        styles.key,
        { width: size, height: size, borderRadius: size / 2 },
        !icon && styles.digit,
        pressed && styles.pressed,
        disabled && styles.disabled,
      ]}
    >
      {icon ? (
        <Icon name={icon} size={28} color={colors.text} />
      ) : (
        <Text style={styles.label}>{label}</Text>
      )}
    </Pressable>
  );
}

const createStyles = ({ colors, typography }: Theme) =>
  StyleSheet.create({
    key: { alignItems: 'center', justifyContent: 'center' },
    digit: { backgroundColor: colors.surfaceElevated, borderWidth: 1, borderColor: colors.border },
    pressed: { backgroundColor: colors.primary },
    disabled: { opacity: 0.35 },
    label: { ...typography.heading1, fontWeight: '400', color: colors.text },
  });
