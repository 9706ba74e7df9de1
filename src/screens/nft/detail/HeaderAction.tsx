/*
 * Renders a square icon button that can show that its action is under way. While isBusy is set, a
 * spinner replaces the icon and presses are ignored, so the action can't be started twice.
 */
import { ActivityIndicator, Pressable, StyleSheet } from 'react-native';

import { Icon, type IconName } from '@/components/ui/Icon';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';

interface HeaderActionProps {
  icon: IconName;
  /**
   * The icon has no text of its own, so this is what a screen reader announces. It stays the same
   * while the button is busy.
   */
  label: string;
  isBusy?: boolean;
  onPress: () => void;
}

/** An icon button in a header. */
export function HeaderAction({ icon, label, isBusy = false, onPress }: HeaderActionProps) {
  const styles = useThemedStyles(createStyles);
  const { primary } = useThemeColors();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      accessibilityState={{ busy: isBusy, disabled: isBusy }}
      disabled={isBusy}
      onPress={onPress}
      style={({ pressed }) => [styles.action, pressed && styles.pressed]}
    >
      {isBusy ? (
        <ActivityIndicator size="small" color={primary} />
      ) : (
        <Icon name={icon} size={24} color={primary} />
      )}
    </Pressable>
  );
}

/**
 * The fixed size keeps the neighbouring buttons in place when the 24-point icon gives way to the
 * spinner.
 */
const createStyles = ({ colors, borderRadius }: Theme) =>
  StyleSheet.create({
    action: {
      width: 44,
      height: 44,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: borderRadius.md,
    },
    pressed: { backgroundColor: colors.surfacePressed },
  });
