import { Pressable, StyleSheet, Text } from 'react-native';

import { Icon, type IconName } from '../../components/Icon';
import type { Theme } from '../../theme/theme';
import { useThemeColors, useThemedStyles } from '../../theme/useTheme';

interface SettingsRowProps {
  icon: IconName;
  label: string;
  onPress: () => void;
}

export function SettingsRow({ icon, label, onPress }: SettingsRowProps) {
  const styles = useThemedStyles(createStyles);
  const { primary, textMuted } = useThemeColors();
  return (
    <Pressable
      accessibilityRole="button"
      onPress={onPress}
      style={({ pressed }) => [styles.row, pressed && styles.pressed]}
    >
      <Icon name={icon} size={22} color={primary} />
      <Text style={styles.label}>{label}</Text>
      <Icon name="chevron-forward" size={18} color={textMuted} />
    </Pressable>
  );
}

const createStyles = ({ colors, spacing, borderRadius, typography }: Theme) =>
  StyleSheet.create({
    row: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing.md,
      minHeight: 48,
      borderRadius: borderRadius.sm,
    },
    pressed: { backgroundColor: colors.surfacePressed },
    label: { ...typography.body, flex: 1, color: colors.text },
  });
