/*
 * Draws a coloured dot and a shortened network name in capitals, both taken from the network's
 * configuration.
 */
import { StyleSheet, Text, View } from 'react-native';
import { getNetworkConfig, type NetworkId } from '@/services/network/networks';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';

/** Says which network something is on. */
export function NetworkMark({
  networkId,
  isSelected = false,
}: {
  networkId: NetworkId;
  isSelected?: boolean;
}) {
  const styles = useThemedStyles(createStyles);
  const { name, color } = getNetworkConfig(networkId);
  // Removes the words with the space before them, so "Zun Network" becomes "Zun" and is shown as
  // "ZUN". A name without these words stays whole.
  const shortName = name.replace(' Network', '').replace(' Mainnet', '');
  return (
    <View style={styles.mark}>
      <View style={[styles.dot, { backgroundColor: color }]} />
      <Text style={[styles.name, isSelected && styles.selected]}>{shortName.toUpperCase()}</Text>
    </View>
  );
}

/**
 * `selected` only sets a colour, so it has to follow `name` in the style list to take effect.
 */
const createStyles = ({ colors, spacing, borderRadius, typography }: Theme) =>
  StyleSheet.create({
    mark: { flexDirection: 'row', alignItems: 'center', gap: spacing.xs },
    dot: { width: 8, height: 8, borderRadius: borderRadius.pill },
    name: { ...typography.caption, fontWeight: '700', color: colors.textSecondary },
    selected: { color: colors.primary },
  });
