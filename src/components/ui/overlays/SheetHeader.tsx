import { type ComponentRef, type ReactNode, useRef } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { useFocusOnOpen } from '@/platform/input/focusOnOpen';
import type { Theme } from '@/theme/theme';
import { MAX_FONT_SCALE } from '@/theme/tokens';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';
import { Icon } from '@/components/ui/Icon';

interface SheetHeaderProps {
  title: string;
  onClose: () => void;
  canClose?: boolean;
  /** Shown between the title and the close button. */
  action?: ReactNode;
}

export function SheetHeader({ title, onClose, canClose = true, action }: SheetHeaderProps) {
  const styles = useThemedStyles(createStyles);
  const colors = useThemeColors();
  const heading = useRef<ComponentRef<typeof View>>(null);
  useFocusOnOpen(heading);
  return (
    <View style={styles.row}>
      <View
        ref={heading}
        accessible
        accessibilityRole="header"
        tabIndex={-1}
        style={styles.heading}
      >
        <Text maxFontSizeMultiplier={MAX_FONT_SCALE} style={styles.title}>
          {title}
        </Text>
      </View>
      {action}
      <Pressable
        accessibilityRole="button"
        accessibilityLabel="Close"
        hitSlop={6}
        aria-disabled={!canClose}
        disabled={!canClose}
        onPress={onClose}
        style={({ pressed }) => [
          styles.close,
          pressed && styles.pressed,
          !canClose && styles.disabled,
        ]}
      >
        <Icon name="close" size={22} color={colors.textSecondary} />
      </Pressable>
    </View>
  );
}

const createStyles = ({ colors, spacing, borderRadius, typography }: Theme) =>
  StyleSheet.create({
    row: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing.sm,
      paddingHorizontal: spacing.md,
    },
    heading: { flex: 1, outlineWidth: 0, outlineStyle: 'solid' },
    title: { ...typography.heading3, color: colors.text },
    close: {
      width: 36,
      height: 36,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: borderRadius.pill,
    },
    disabled: { opacity: 0.35 },
    pressed: { backgroundColor: colors.surfacePressed },
  });
