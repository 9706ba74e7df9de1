/*
 * Shows a network's currency as a single line of text whose shape follows from the font size and
 * whose colours follow from the variant.
 */
import { StyleSheet, Text } from 'react-native';

import { type NetworkId, getNetworkConfig } from '@/services/network/networks';

interface NetworkBadgeProps {
  networkId: NetworkId;
  size?: 'small' | 'medium' | 'large';
  variant?: 'filled' | 'outlined' | 'minimal';
}

/**
 * The other measures are multiples of these. Medium has a line height of 12 * 1.6 = 19.2 and a
 * radius of 12, which is more than half the height, so the ends are fully round.
 */
const fontSizes = { small: 10, medium: 12, large: 14 };

/** The name of a network's coin, in the network's colour. */
export function NetworkBadge({
  networkId,
  size = 'medium',
  variant = 'filled',
}: NetworkBadgeProps) {
  const { currency, color } = getNetworkConfig(networkId);
  const fontSize = fontSizes[size];
  // Later styles win: `filled` replaces the coloured text with white, while `minimal` adds neither
  // padding nor background.
  return (
    <Text
      numberOfLines={1}
      style={[
        styles.badge,
        { fontSize, lineHeight: fontSize * 1.6, color },
        variant !== 'minimal' && { paddingHorizontal: fontSize * 0.6, borderRadius: fontSize },
        variant === 'outlined' && { borderWidth: StyleSheet.hairlineWidth, borderColor: color },
        variant === 'filled' && { backgroundColor: color, color: '#FFFFFF' },
      ]}
    >
      {currency}
    </Text>
  );
}

/**
 * iOS clips the background of a text to its rounded corners only if the overflow is hidden.
 */
const styles = StyleSheet.create({ badge: { overflow: 'hidden', fontWeight: '700' } });
