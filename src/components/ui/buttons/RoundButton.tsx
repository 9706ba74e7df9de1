import type { ReactNode } from 'react';
import { Pressable, StyleSheet } from 'react-native';

interface RoundButtonProps {
  label: string;
  /** The icon. */
  children: ReactNode;
  backgroundColor?: string;
  disabled?: boolean;
  /** For a toggle button. */
  isOn?: boolean;
  onPress: () => void;
}

export const RoundButton = ({ label, backgroundColor, isOn, ...button }: RoundButtonProps) => (
  <Pressable
    {...button}
    accessibilityRole="button"
    accessibilityLabel={label}
    accessibilityState={{ selected: isOn }}
    aria-pressed={isOn}
    style={({ pressed }) => [styles.button, { backgroundColor, opacity: pressed ? 0.7 : 1 }]}
  />
);

const styles = StyleSheet.create({
  button: {
    width: 44,
    height: 44,
    borderRadius: 22,
    alignItems: 'center',
    justifyContent: 'center',
  },
});
