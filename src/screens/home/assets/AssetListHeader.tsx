/*
 * Draws the bar above the asset list: a title, the network toggle and two icon buttons. The
 * buttons only report presses to the parent through callbacks, while the toggle takes no props and
 * works on the wallet store itself. Whether a threshold is set comes in as a prop and changes the
 * glyph, the colour and the spoken state of the filter button.
 */
import { Pressable, StyleSheet, Text, View } from 'react-native';

import { Icon, type IconName } from '@/components/ui/Icon';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';
import { NetworkFilterToggle } from './NetworkFilterToggle';

interface AssetListHeaderProps {
  /** Whether assets with a low balance or value are hidden. */
  hasThreshold: boolean;
  onFilter: () => void;
  onAdd: () => void;
}

export function AssetListHeader({ hasThreshold, onFilter, onAdd }: AssetListHeaderProps) {
  const styles = useThemedStyles(createStyles);
  return (
    <View style={styles.row}>
      <Text accessibilityRole="header" style={styles.title}>
        Assets
      </Text>
      <View style={styles.controls}>
        <NetworkFilterToggle />
        <View style={styles.buttons}>
          <HeaderButton
            icon={hasThreshold ? 'funnel' : 'funnel-outline'}
            label="Filter and sort assets"
            isOn={hasThreshold}
            onPress={onFilter}
          />
          <HeaderButton icon="add" label="Add asset" onPress={onAdd} />
        </View>
      </View>
    </View>
  );
}

interface HeaderButtonProps {
  icon: IconName;
  label: string;
  /**
   * Left out for a button that has no "on" state, such as "Add asset". It then counts as false, so
   * the icon gets the secondary text colour.
   */
  isOn?: boolean;
  onPress: () => void;
}

/**
 * The colour and the accessibility state both follow from isOn, so what is seen and what a screen
 * reader announces stay the same. There is no visible text, which makes the label the button's
 * only name for a screen reader.
 */
function HeaderButton({ icon, label, isOn = false, onPress }: HeaderButtonProps) {
  const styles = useThemedStyles(createStyles);
  const { primary, textSecondary } = useThemeColors();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      accessibilityState={{ selected: isOn }}
      hitSlop={5}
      onPress={onPress}
      style={({ pressed }) => [styles.button, pressed && styles.pressed]}
    >
      <Icon name={icon} size={20} color={isOn ? primary : textSecondary} />
    </Pressable>
  );
}

/**
 * The controls grow to fill their line, and "space-between" moves the toggle and the buttons to
 * its opposite ends. A button measures 34 by 40, and its hit slop of 5 on each side makes it react
 * to touches within 44 by 50.
 */
const createStyles = ({ colors, spacing, borderRadius, typography }: Theme) =>
  StyleSheet.create({
    row: {
      flexDirection: 'row',
      flexWrap: 'wrap',
      alignItems: 'center',
      columnGap: spacing.sm,
      paddingLeft: spacing.md,
      paddingRight: spacing.xs,
      paddingVertical: spacing.sm,
    },
    title: { ...typography.heading3, color: colors.text },
    // On their own line if there is too little space beside the title
    controls: {
      flexGrow: 1,
      flexDirection: 'row',
      flexWrap: 'wrap',
      alignItems: 'center',
      justifyContent: 'space-between',
    },
    buttons: { flexDirection: 'row' },
    button: {
      width: 34,
      height: 40,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: borderRadius.pill,
    },
    pressed: { backgroundColor: colors.surfacePressed },
  });
