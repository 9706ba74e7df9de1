/*
 * Draws a network's short name in capitals beside a dot, and also offers the dot alone. Both parts
 * look the network up by its id, so callers pass no names or colours. Selection changes the colour
 * of the text and leaves the dot as it is.
 */
import { StyleSheet, Text, View } from 'react-native';
import { getNetworkConfig, type NetworkId, shortNetworkName } from '@/services/network/networks';
import type { Theme } from '@/theme/theme';
import { MAX_LABEL_SCALE } from '@/theme/tokens';
import { useThemedStyles } from '@/theme/useTheme';

/** The name of a network with a dot in its colour. */
export function NetworkLabel({
  networkId,
  isSelected = false,
}: {
  networkId: NetworkId;
  isSelected?: boolean;
}) {
  const styles = useThemedStyles(createStyles);
  return (
    <View style={styles.mark}>
      <NetworkDot networkId={networkId} />
      <Text
        maxFontSizeMultiplier={MAX_LABEL_SCALE}
        style={[styles.name, isSelected && styles.selected]}
      >
        {shortNetworkName(networkId).toUpperCase()}
      </Text>
    </View>
  );
}

/** A dot in the network's colour. */
export function NetworkDot({ networkId, size = 8 }: { networkId: NetworkId; size?: number }) {
  const backgroundColor = getNetworkConfig(networkId).color;
  // Half the size as radius makes the square a circle: 8 wide, radius 4.
  return <View style={{ width: size, height: size, borderRadius: size / 2, backgroundColor }} />;
}

/**
 * `selected` comes after `name` in the label's style list, so its colour replaces the secondary
 * one and the rest of the font stays.
 */
const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    mark: { flexDirection: 'row', alignItems: 'center', gap: spacing.xs },
    name: { ...typography.caption, fontWeight: '700', color: colors.textSecondary },
    selected: { color: colors.primary },
  });
