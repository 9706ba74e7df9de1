/*
 * Shows one party of a transaction as a heading with an icon and a box that can be pressed to
 * copy. The label alone picks the icon and its colour from a fixed table, and the name shown is
 * looked up for the given network. The same component also takes plain application names, so it
 * adapts to short texts.
 */
import { Pressable, StyleSheet, Text, View } from 'react-native';

import { Icon, type IconName } from '@/components/ui/Icon';
import type { NetworkId } from '@/services/network/networks';
import { monospace } from '@/theme/monospace';
import type { Theme, ThemeColors } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';
import { formatAddress } from '@/services/network/names/addressDisplay';
import { copyValue } from './copyValue';
import { useAddressName } from '@/components/names/useAddressName';

interface AddressBoxProps {
  /**
   * Tied to the table below, so a new label needs an entry there before it can be used.
   */
  label: keyof typeof icons;
  /** An address or, for an application call, the name of the application. */
  address: string;
  /**
   * The name lookup uses this network, so the caller must pass the one the transaction belongs to.
   */
  networkId: NetworkId;
}

/**
 * Using satisfies checks each entry against the icon names and theme colours while keeping the
 * exact keys, which the type of label depends on. A Record annotation would widen the keys to any
 * string.
 */
const icons = {
  From: ['arrow-up-circle-outline', 'error'],
  To: ['arrow-down-circle-outline', 'success'],
  Account: ['person-circle-outline', 'textSecondary'],
  'Signs From Then On': ['key-outline', 'warning'],
} satisfies Record<string, [IconName, keyof ThemeColors]>;

/** An address of a transaction. A press copies it in full. */
export function AddressBox({ label, address, networkId }: AddressBoxProps) {
  const styles = useThemedStyles(createStyles);
  const colors = useThemeColors();
  // Can be missing, in which case the formatted address becomes the main line.
  const name = useAddressName(address, networkId);
  const [icon, color] = icons[label];
  // The second line repeats the text in full only when it is longer than 15 characters. A
  // 58-character Algorand address gets it, while an application name of 15 characters or fewer is
  // shown once. Filtering the spoken label drops a missing name, so it reads "Copy" and the
  // address without a stray comma.
  return (
    <View style={styles.side}>
      <View style={styles.heading}>
        <Icon name={icon} size={20} color={colors[color]} />
        <Text style={styles.label}>{label}</Text>
      </View>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={`Copy ${[name, address].filter(Boolean).join(', ')}`}
        onPress={() => copyValue('Address', address)}
        style={({ pressed }) => [styles.box, pressed && styles.pressed]}
      >
        <View style={styles.texts}>
          <Text numberOfLines={1} style={styles.name}>
            {name ?? formatAddress(address)}
          </Text>
          {address.length > 15 && <Text style={styles.address}>{address}</Text>}
        </View>
        <Icon name="copy-outline" size={18} color={colors.textMuted} />
      </Pressable>
    </View>
  );
}

/**
 * The texts column takes the width left beside the copy icon, so a long address wraps inside the
 * box instead of pushing the icon out.
 */
const createStyles = ({ colors, spacing, borderRadius, typography }: Theme) =>
  StyleSheet.create({
    side: { gap: spacing.sm },
    heading: { flexDirection: 'row', alignItems: 'center', gap: spacing.xs },
    label: { ...typography.bodySmall, color: colors.textSecondary },
    box: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing.md,
      padding: spacing.md,
      borderRadius: borderRadius.md,
      backgroundColor: colors.surfacePressed,
    },
    pressed: { opacity: 0.7 },
    texts: { flex: 1, gap: spacing.xs },
    name: { ...typography.body, fontWeight: '600', color: colors.text },
    address: { ...typography.caption, fontFamily: monospace, color: colors.textSecondary },
  });
