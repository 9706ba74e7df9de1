import { useRef } from 'react';
import { type GestureResponderEvent, Pressable, StyleSheet, Text } from 'react-native';
import type { Theme } from '@/theme/theme';
import { useTheme, useThemedStyles } from '@/theme/useTheme';
import { Icon, type IconName } from '@/components/ui/Icon';

interface PinKeyProps {
  label: string;
  icon?: IconName;
  size: number;
  disabled: boolean;
  /** For each finger that comes down anywhere until the one on this key has left, that one included. */
  onTouch: (event: GestureResponderEvent) => void;
  onPress: () => void;
}

/** Answers when the finger comes down, not when it leaves. */
export function PinKey({ label, icon, size, disabled, onTouch, onPress }: PinKeyProps) {
  const { colors } = useTheme().theme;
  const styles = useThemedStyles(createStyles);
  const wasTouched = useRef(false);

  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      accessibilityState={{ disabled }}
      disabled={disabled}
      onResponderStart={(event) => {
        wasTouched.current = true;
        onTouch(event);
      }}
      onPress={() => {
        if (!wasTouched.current) onPress(); // screen readers press without a finger
        wasTouched.current = false;
      }}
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
    // A finger is on the key, never on its label
    key: { alignItems: 'center', justifyContent: 'center', pointerEvents: 'box-only' },
    digit: { backgroundColor: colors.surfaceElevated, borderWidth: 1, borderColor: colors.border },
    pressed: { backgroundColor: colors.primary },
    disabled: { opacity: 0.35 },
    label: { ...typography.heading1, fontWeight: '400', color: colors.text },
  });
