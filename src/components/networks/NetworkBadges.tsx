import { memo } from 'react';
import { StyleSheet, Text, View } from 'react-native';

import { getNetworkConfig, type NetworkId, shortNetworkName } from '@/services/network/networks';
import { darkenColor } from '@/theme/colorMath';
import { MAX_FONT_SCALE } from '@/theme/tokens';

/** The network's colour, darkened so that white text is readable. */
const badgeColor = (networkId: NetworkId) => darkenColor(getNetworkConfig(networkId).color, 0.15);

/** The short names of the networks, on their colours. */
export const NetworkBadges = memo(
  function NetworkBadges({ networks }: { networks: readonly NetworkId[] }) {
    return (
      <View style={styles.badges}>
        {networks.map((networkId, index) => (
          <View
            key={index} // the index, so that list rows reuse the badges when they show another asset
            style={[styles.badge, { backgroundColor: badgeColor(networkId) }]}
          >
            <Text maxFontSizeMultiplier={MAX_FONT_SCALE} style={styles.text}>
              {shortNetworkName(networkId)}
            </Text>
          </View>
        ))}
      </View>
    );
  },
  (last, next) => last.networks.join() === next.networks.join(),
);

const styles = StyleSheet.create({
  badges: { flexGrow: 1, flexShrink: 1, flexDirection: 'row', flexWrap: 'wrap', gap: 4 },
  badge: { paddingHorizontal: 6, borderRadius: 7 },
  text: {
    fontSize: 9,
    lineHeight: 14,
    fontWeight: '700',
    letterSpacing: 0.4,
    textTransform: 'uppercase',
    color: '#FFFFFF',
  },
});
