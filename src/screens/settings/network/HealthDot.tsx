import { View } from 'react-native';

import { useRegularRetry } from '@/components/hooks/useRegularRetry';
import type { NetworkId } from '@/services/network/networks';
import { useNetworkStatus, useNetworkStore } from '@/stores/networkStore';
import { useThemeColors } from '@/theme/useTheme';

const size = 8;

/** Shows whether the network's node and indexer respond. */
export function HealthDot({ networkId }: { networkId?: NetworkId }) {
  const { success, error } = useThemeColors();
  const { isConnected, indexerHealth } = useNetworkStatus(networkId);
  const isHealthy = isConnected && indexerHealth;
  const check = () => void useNetworkStore.getState().refreshNetworkStatus(networkId);
  useRegularRetry(isHealthy ? undefined : check);
  return (
    <View
      accessible
      accessibilityLabel={isHealthy ? 'Connected' : 'Not connected'}
      style={{
        width: size,
        height: size,
        borderRadius: size / 2,
        backgroundColor: isHealthy ? success : error,
      }}
    />
  );
}
