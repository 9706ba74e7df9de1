/*
 * Draws a pill with one segment for each network filter and highlights the current one. The filter
 * lives in the wallet store: a press writes it there, and the store's change renders the toggle
 * again, so no local state has to be kept in step.
 */
import { Pressable, StyleSheet, Text, View } from 'react-native';

import type { AssetNetworkFilter } from '@/stores/wallet/types';
import { useAssetNetworkFilter, useWalletStore } from '@/stores/walletStore';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';

/**
 * Drawn in this order. The type rejects a filter that the store doesn't know, but the compiler
 * won't notice if one is missing here.
 */
const segments: { filter: AssetNetworkFilter; label: string }[] = [
  { filter: 'all', label: 'All' },
  { filter: 'zun', label: 'Zun' },
  { filter: 'algorand', label: 'Algo' },
];

export function NetworkFilterToggle() {
  const styles = useThemedStyles(createStyles);
  const current = useAssetNetworkFilter();
  // Selects just the action, so that other changes of the store don't render the toggle again.
  const setFilter = useWalletStore((state) => state.setAssetNetworkFilter);
  return (
    <View style={styles.toggle}>
      {segments.map(({ filter, label }) => {
        const isCurrent = filter === current;
        return (
          <Pressable
            key={filter}
            accessibilityRole="button"
            accessibilityLabel={`Filter assets by ${label}`}
            accessibilityState={{ selected: isCurrent }}
            hitSlop={{ top: 6, bottom: 6 }}
            onPress={() => setFilter(filter)}
            style={[styles.segment, isCurrent && styles.current]}
          >
            <Text style={[styles.label, isCurrent && styles.currentLabel]}>{label}</Text>
          </Pressable>
        );
      })}
    </View>
  );
}

/**
 * A segment is at least 32 high, and its hit slop of 6 above and below brings that to 44. There is
 * no slop at the sides, where the segments touch each other and would compete for the same press.
 */
const createStyles = ({ colors, spacing, borderRadius, typography }: Theme) =>
  StyleSheet.create({
    toggle: {
      flexDirection: 'row',
      padding: 2,
      borderRadius: borderRadius.pill,
      backgroundColor: colors.surfacePressed,
    },
    segment: {
      minHeight: 32,
      minWidth: 38,
      alignItems: 'center',
      justifyContent: 'center',
      paddingHorizontal: spacing.sm,
      borderRadius: borderRadius.pill,
    },
    current: { backgroundColor: colors.buttonBackground },
    label: { ...typography.caption, color: colors.textSecondary },
    currentLabel: { fontWeight: '700', color: colors.buttonText },
  });
