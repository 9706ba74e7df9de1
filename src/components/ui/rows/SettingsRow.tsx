import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';

import { NARROW, useScaledWidth } from '@/components/hooks/useScaledWidth';
import { Toggle } from '@/components/ui/buttons/Toggle';
import { Icon, type IconName } from '@/components/ui/Icon';
import { AnimatedPressable, usePressMotion } from '@/components/ui/motion/usePressMotion';
import { withAlpha } from '@/theme/colorMath';
import type { Theme } from '@/theme/theme';
import { MAX_LABEL_SCALE } from '@/theme/tokens';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';

interface SettingsRowProps {
  icon: IconName;
  label: string;
  /** The current value. */
  value?: string;
  onPress: () => void;
  danger?: boolean;
  showChevron?: boolean;
  /** Shown below the texts. */
  children?: ReactNode;
  disabled?: boolean;
  subtitle?: string;
}

export function SettingsRow({
  icon,
  label,
  value,
  onPress,
  danger = false,
  showChevron = true,
  children,
  disabled = false,
  subtitle,
}: SettingsRowProps) {
  const styles = useThemedStyles(createStyles);
  const colors = useThemeColors();
  const motion = usePressMotion({ scale: 0.98, opacity: 1, restOpacity: disabled ? 0.5 : 1 });
  const isValueBelow = useScaledWidth() < NARROW;
  return (
    <AnimatedPressable
      accessibilityRole="button"
      accessibilityLabel={[label, value, subtitle].filter(Boolean).join(', ')}
      accessibilityState={{ disabled }}
      disabled={disabled}
      onPress={onPress}
      onPressIn={motion.onPressIn}
      onPressOut={motion.onPressOut}
      style={[styles.row, motion.style]}
    >
      <Setting
        icon={icon}
        label={label}
        subtitle={subtitle ?? (isValueBelow ? value : undefined)}
        danger={danger}
        disabled={disabled}
      >
        {children && <View style={styles.below}>{children}</View>}
      </Setting>
      {value && !isValueBelow && (
        <Text numberOfLines={2} style={styles.value}>
          {value}
        </Text>
      )}
      {showChevron && <Icon name="chevron-forward" size={18} color={colors.textMuted} />}
    </AnimatedPressable>
  );
}

interface SettingToggleProps {
  icon: IconName;
  label: string;
  description?: string;
  value: boolean;
  onValueChange: (value: boolean) => void;
  disabled?: boolean;
}

/** A setting that is on or off. */
export function SettingToggle({ icon, label, description, ...toggle }: SettingToggleProps) {
  return (
    <SettingWithControl
      icon={icon}
      label={label}
      description={description}
      disabled={toggle.disabled}
    >
      <Toggle accessibilityLabel={label} accessibilityHint={description} {...toggle} />
    </SettingWithControl>
  );
}

/** A setting with its control in the same row. */
export function SettingWithControl({
  description,
  children,
  ...setting
}: Omit<SettingToggleProps, 'value' | 'onValueChange'> & { children: ReactNode }) {
  const styles = useThemedStyles(createStyles);
  return (
    <View
      aria-disabled={setting.disabled}
      style={[styles.row, styles.toggle, setting.disabled && styles.disabled]}
    >
      <Setting icon={setting.icon} label={setting.label} subtitle={description} />
      {children}
    </View>
  );
}

type SettingProps = Pick<
  SettingsRowProps,
  'icon' | 'label' | 'subtitle' | 'danger' | 'disabled'
> & { children?: ReactNode };

function Setting({ icon, label, subtitle, danger, disabled, children }: SettingProps) {
  const styles = useThemedStyles(createStyles);
  const colors = useThemeColors();
  const tint = danger ? colors.error : colors.primary;
  const color = danger ? colors.error : disabled ? colors.textMuted : colors.text;
  return (
    <>
      <View style={[styles.badge, { backgroundColor: withAlpha(tint, 0.12) }]}>
        <Icon name={icon} size={18} color={tint} />
      </View>
      <View style={styles.texts}>
        <Text maxFontSizeMultiplier={MAX_LABEL_SCALE} style={[styles.label, { color }]}>
          {label}
        </Text>
        {subtitle && (
          <Text maxFontSizeMultiplier={MAX_LABEL_SCALE} style={styles.subtitle}>
            {subtitle}
          </Text>
        )}
        {children}
      </View>
    </>
  );
}

const createStyles = ({ colors, spacing, borderRadius, typography }: Theme) =>
  StyleSheet.create({
    row: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing.sm,
      minHeight: 56,
      paddingHorizontal: spacing.md,
      paddingVertical: spacing.xs,
    },
    toggle: { paddingVertical: spacing.sm + spacing.xs },
    disabled: { opacity: 0.5 },
    badge: {
      width: 32,
      height: 32,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: borderRadius.sm,
    },
    texts: { flex: 1, marginLeft: spacing.xs },
    below: {
      flexDirection: 'row',
      alignItems: 'center',
      alignSelf: 'flex-start',
      gap: spacing.sm,
      marginTop: spacing.xs,
    },
    label: { ...typography.body },
    subtitle: { ...typography.caption, letterSpacing: 0, color: colors.textMuted },
    value: { ...typography.bodySmall, maxWidth: 150, textAlign: 'right', color: colors.textMuted },
  });
