import { StyleSheet, View } from 'react-native';

import { NetworkBadges } from '@/components/networks/NetworkBadges';
import { useAvailableNetworks, useCurrentNetwork } from '@/stores/networkStore';
import { useIsMultiNetworkView } from '@/stores/walletStore';

/** The networks whose assets the home screen shows. */
export function NetworkIndicator() {
  const current = useCurrentNetwork();
  const available = useAvailableNetworks();
  return (
    <View style={styles.column}>
      <NetworkBadges networks={useIsMultiNetworkView() ? available : [current]} />
    </View>
  );
}

const styles = StyleSheet.create({ column: { maxWidth: 80 } }); // side by side they would break the row's label
