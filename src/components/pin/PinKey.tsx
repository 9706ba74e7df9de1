import { useRef } from 'react';
import { type GestureResponderEvent, Pressable, StyleSheet, Text } from 'react-native';
import type { Theme } from '@/theme/theme';
import { MAX_FONT_SCALE } from '@/theme/tokens';
import { useTheme, useThemedStyles } from '@/theme/useTheme';
import { Icon, type IconName } from '@/components/ui/Icon';

interface PinKeyProps {
  label: string;
  icon?: IconName;
  size: number;
  disabled: boolean;
  /** Called when a finger touches this key, and for all further fingers, wherever they are, until the first is lifted. */
  onTouch: (event: GestureResponderEvent) => void;
  onPress: () => void;
}

/** Reacts when it is touched, and not when it is released, so that fast typing works. */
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
        if (!wasTouched.current) onPress(); // screen readers press without a touch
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
      {({ pressed }) => {
        const color = pressed ? colors.buttonText : colors.text;
        return icon ? (
          <Icon name={icon} size={28} color={color} />
        ) : (
          <Text maxFontSizeMultiplier={MAX_FONT_SCALE} style={[styles.label, { color }]}>
            {label}
          </Text>
        );
      }}
    </Pressable>
  );
}

const createStyles = ({ colors, typography }: Theme) =>
  StyleSheet.create({
    // So that touch positions are relative to the key and not to its label
    key: { alignItems: 'center', justifyContent: 'center', pointerEvents: 'box-only' },
    digit: { backgroundColor: colors.surfaceElevated, borderWidth: 1, borderColor: colors.border },
    pressed: { backgroundColor: colors.buttonBackground },
    disabled: { opacity: 0.35 },
    label: { ...typography.heading1, fontWeight: '400' },
  });
