import type { ReactNode } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';

import { withAlpha } from '@/theme/colorMath';
import type { Theme } from '@/theme/theme';
import { MAX_LABEL_SCALE } from '@/theme/tokens';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';
import { Icon, type IconName } from '@/components/ui/Icon';

interface OptionRowProps {
  label: string;
  /** A smaller text below the label. */
  detail?: string;
  /** Replaces the icon. */
  picture?: ReactNode;
  icon?: IconName;
  iconColor?: string;
  isSelected: boolean;
  disabled?: boolean;
  onPress: () => void;
  /** For two options side by side in a `ButtonRow`. */
  isHalf?: boolean;
  /** Shown below the texts. */
  children?: ReactNode;
}

/** A vertical list of options. */
export function OptionList({ label, children }: { label: string; children: ReactNode }) {
  const styles = useThemedStyles(createStyles);
  return (
    <View role="radiogroup" aria-label={label} style={styles.list}>
      {children}
    </View>
  );
}

/** An option of which only one can be selected. */
export function OptionRow({
  label,
  detail,
  picture,
  icon,
  iconColor,
  isSelected,
  disabled = false,
  onPress,
  isHalf = false,
  children,
}: OptionRowProps) {
  const styles = useThemedStyles(createStyles);
  const { primary, textSecondary } = useThemeColors();
  return (
    <Pressable
      role="radio"
      aria-label={detail ? `${label}, ${detail}` : label}
      aria-checked={isSelected}
      aria-disabled={disabled}
      disabled={disabled}
      onPress={onPress}
      style={({ pressed }) => [
        styles.row,
        isHalf && styles.half,
        isSelected && styles.selected,
        pressed && styles.pressed,
      ]}
    >
      {picture}
      {icon && (
        <Icon
          name={icon}
          size={isHalf ? 14 : 22}
          color={iconColor ?? (isSelected ? primary : textSecondary)}
        />
      )}
      <View style={styles.texts}>
        <Text
          maxFontSizeMultiplier={MAX_LABEL_SCALE}
          style={[styles.label, isSelected && styles.selectedLabel]}
        >
          {label}
        </Text>
        {detail !== undefined && <Text style={styles.detail}>{detail}</Text>}
        {children}
      </View>
      {isSelected && <Icon name="checkmark-circle" size={isHalf ? 18 : 22} color={primary} />}
    </Pressable>
  );
}

const createStyles = ({ colors, spacing, borderRadius, typography }: Theme) =>
  StyleSheet.create({
    list: { gap: spacing.sm },
    row: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing.md,
      minHeight: 52,
      paddingHorizontal: spacing.md,
      paddingVertical: spacing.sm,
      borderRadius: borderRadius.md,
      borderWidth: 1.5,
      borderColor: colors.border,
    },
    half: { flexGrow: 1, gap: spacing.xs, paddingHorizontal: spacing.sm },
    selected: { borderColor: colors.primary, backgroundColor: withAlpha(colors.primary, 0.08) },
    pressed: { opacity: 0.7 },
    texts: { flex: 1 },
    label: { ...typography.body, color: colors.text },
    selectedLabel: { fontWeight: '700' },
    detail: { ...typography.bodySmall, color: colors.textSecondary },
  });
