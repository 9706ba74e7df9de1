import { StyleSheet, Text, View } from 'react-native';

import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { AVAILABLE_NETWORKS, type NetworkId, shortNetworkName } from '@/services/network/networks';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';

interface NetworkScopeProps {
  networkId: NetworkId;
  onChange: (networkId: NetworkId) => void;
}

/** Explains that the history only contains this network, while the home screen shows both, and offers the other one. */
export function NetworkScope({ networkId, onChange }: NetworkScopeProps) {
  const styles = useThemedStyles(createStyles);
  const other = AVAILABLE_NETWORKS.find((id) => id !== networkId)!;
  return (
    <View style={styles.scope}>
      <Text style={styles.text}>Only shows {shortNetworkName(networkId)}</Text>
      <GlassButton
        variant="secondary"
        size="sm"
        label={`Switch to ${shortNetworkName(other)}`}
        onPress={() => onChange(other)}
      />
    </View>
  );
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
