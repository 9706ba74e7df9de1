/*
 * Renders the title row of a sheet, with an optional action and a close button. It keeps no state:
 * a press on the button calls `onClose`, and the owner has to hide the sheet.
 */
import type { ReactNode } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import type { Theme } from '../theme/theme';
import { useThemeColors, useThemedStyles } from '../theme/useTheme';
import { Icon } from './Icon';

interface SheetHeaderProps {
  title: string;
  onClose: () => void;
  /** Stands between the title and the close button. */
  action?: ReactNode;
}

/**
 * The close button measures 36 and `hitSlop` adds 6 on each side, so it reacts to touches in an
 * area of 48 by 48.
 */
export function SheetHeader({ title, onClose, action }: SheetHeaderProps) {
  const styles = useThemedStyles(createStyles);
  const colors = useThemeColors();
  return (
    <View style={styles.row}>
      <Text accessibilityRole="header" style={styles.title}>
        {title}
      </Text>
      {action}
      <Pressable
        accessibilityRole="button"
        accessibilityLabel="Close"
        hitSlop={6}
        onPress={onClose}
        style={({ pressed }) => [styles.close, pressed && styles.pressed]}
      >
        <Icon name="close" size={22} color={colors.textSecondary} />
      </Pressable>
    </View>
  );
}

/**
 * `flex: 1` lets the title take the free width, which pushes the action and the close button to
 * the far end.
 */
const createStyles = ({ colors, spacing, borderRadius, typography }: Theme) =>
  StyleSheet.create({
    row: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing.sm,
      paddingHorizontal: spacing.md,
    },
    title: { ...typography.heading3, flex: 1, color: colors.text },
    close: {
      width: 36,
      height: 36,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: borderRadius.pill,
    },
    pressed: { backgroundColor: colors.surfacePressed },
  });
