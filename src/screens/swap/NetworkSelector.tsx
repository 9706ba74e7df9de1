import { StyleSheet, Text, View } from 'react-native';

import { NetworkDot } from '@/components/networks/NetworkMark';
import { ButtonRow } from '@/components/ui/buttons/ButtonRow';
import { getNetworkConfig, type NetworkId, shortNetworkName } from '@/services/network/networks';
import { useAvailableNetworks } from '@/stores/networkStore';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';
import { ChoiceButton } from './ChoiceButton';

interface NetworkSelectorProps {
  selectedNetworkId: NetworkId;
  /** Also for the one that is chosen already. */
  onNetworkChange: (networkId: NetworkId) => void;
  disabled?: boolean;
  /** All of the wallet's when there are none. */
  networks?: readonly NetworkId[];
}

/** Chooses where to swap; the wallet's active network stays as it is. */
export function NetworkSelector({
  selectedNetworkId,
  onNetworkChange,
  disabled,
  networks,
}: NetworkSelectorProps) {
  const styles = useThemedStyles(createStyles);
  const available = useAvailableNetworks();
  return (
    <View accessibilityRole="radiogroup" accessibilityLabel="Network" style={styles.selector}>
      <Text style={styles.caption}>Network</Text>
      <ButtonRow>
        {(networks?.length ? networks : available).map((id) => (
          <ChoiceButton
            key={id}
            label={shortNetworkName(id)}
            mark={<NetworkDot networkId={id} />}
            color={getNetworkConfig(id).color}
            isChosen={id === selectedNetworkId}
            disabled={disabled}
            onPress={() => onNetworkChange(id)}
          />
        ))}
      </ButtonRow>
    </View>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    selector: { gap: spacing.xs },
    caption: { ...typography.bodySmall, fontWeight: '600', color: colors.textSecondary },
  });
