import { memo } from 'react';
import { StyleSheet, Text, View } from 'react-native';

import { getNetworkConfig, type NetworkId, shortNetworkName } from '@/services/network/networks';
import { darkenColor } from '@/theme/colorMath';

/** The network's colour, as much darker as white letters need. */
const badgeColor = (networkId: NetworkId) => darkenColor(getNetworkConfig(networkId).color, 0.15);

/** The networks' short names on their colours, which are the same in every theme. */
export const NetworkBadges = memo(
  function NetworkBadges({ networks }: { networks: readonly NetworkId[] }) {
    return (
      <View style={styles.badges}>
        {networks.map((networkId, place) => (
          <View
            key={place} // a row that shows another asset keeps its badges and colours them anew
            style={[styles.badge, { backgroundColor: badgeColor(networkId) }]}
          >
            <Text maxFontSizeMultiplier={1.3} style={styles.text}>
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
