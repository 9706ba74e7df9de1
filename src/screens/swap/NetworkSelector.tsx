import { StyleSheet, Text, View } from 'react-native';

import { NetworkDot } from '@/components/networks/NetworkLabel';
import { ButtonRow } from '@/components/ui/buttons/ButtonRow';
import { getNetworkConfig, type NetworkId, shortNetworkName } from '@/services/network/networks';
import { useAvailableNetworks } from '@/stores/networkStore';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';
import { ChoiceButton } from './ChoiceButton';

interface NetworkSelectorProps {
  selectedNetworkId: NetworkId;
  /** Also called for the network that is already selected. */
  onNetworkChange: (networkId: NetworkId) => void;
  disabled?: boolean;
  /** By default all networks of the wallet. */
  networks?: readonly NetworkId[];
}

/** Selects the network of the swap, without changing the wallet's active network. */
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
      <ButtonRow hasShortLabels>
        {(networks?.length ? networks : available).map((id) => (
          <ChoiceButton
            key={id}
            label={shortNetworkName(id)}
            icon={<NetworkDot networkId={id} />}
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
    caption: {
      ...typography.bodySmall,
      alignSelf: 'flex-start',
      fontWeight: '600',
      color: colors.textSecondary,
    },
  });
