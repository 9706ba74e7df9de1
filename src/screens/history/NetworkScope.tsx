import { StyleSheet, Text, View } from 'react-native';

import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { showDialog } from '@/platform/dialogs/dialogs';
import { AVAILABLE_NETWORKS, type NetworkId, shortNetworkName } from '@/services/network/networks';
import { useIsNetworkSwitching, useNetworkStore } from '@/stores/networkStore';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';
import { errorMessage } from '@/utils/errors/errorMessage';

/** Explains that the history only contains this network, while the home screen shows both, and offers to switch. */
export function NetworkScope({ networkId }: { networkId: NetworkId }) {
  const styles = useThemedStyles(createStyles);
  const isSwitching = useIsNetworkSwitching();
  const other = AVAILABLE_NETWORKS.find((id) => id !== networkId)!;
  return (
    <View style={styles.scope}>
      <Text style={styles.text}>Only shows {shortNetworkName(networkId)}</Text>
      <GlassButton
        variant="secondary"
        size="sm"
        label={`Switch to ${shortNetworkName(other)}`}
        loading={isSwitching}
        disabled={isSwitching}
        onPress={() => switchTo(other)}
      />
    </View>
  );
}

async function switchTo(networkId: NetworkId): Promise<void> {
  try {
    await useNetworkStore.getState().switchNetwork(networkId);
  } catch (error) {
    showDialog('Error', errorMessage(error));
  }
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    // On a narrow phone the button is on its own line
    scope: {
      flexDirection: 'row',
      flexWrap: 'wrap',
      alignItems: 'center',
      columnGap: spacing.md,
      rowGap: spacing.sm,
      marginTop: spacing.sm,
    },
    text: { ...typography.bodySmall, flexGrow: 1, flexBasis: 130, color: colors.textSecondary },
  });
