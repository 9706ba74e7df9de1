import { StyleSheet, Text, View } from 'react-native';

import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { getNetworkDisplayName } from '@/services/network/networks';
import type { MappedToken } from '@/services/network/types';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';
import { NetworkAssetInfo } from '@/screens/assets/NetworkRow';

interface MissingTwinRowProps {
  twin: MappedToken;
  isBusy: boolean;
  onOptIn: (twin: MappedToken) => void;
}

/** A twin that the account can hold once it has opted in. */
export function MissingTwinRow({ twin, isBusy, onOptIn }: MissingTwinRowProps) {
  const styles = useThemedStyles(createStyles);
  const { networkId, symbol, assetId } = twin;
  return (
    <View style={styles.row}>
      <NetworkAssetInfo networkId={networkId} symbol={symbol} assetId={assetId}>
        <Text style={styles.state}>Not opted in</Text>
        <GlassButton
          variant="secondary"
          size="sm"
          label="Opt In"
          accessibilityLabel={`Opt In to ${symbol} on ${getNetworkDisplayName(networkId)}`}
          loading={isBusy}
          onPress={() => onOptIn(twin)}
        />
      </NetworkAssetInfo>
    </View>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    row: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing.sm,
      minHeight: 64,
      paddingHorizontal: spacing.md,
      paddingVertical: spacing.sm,
    },
    state: { ...typography.caption, color: colors.warning },
  });
