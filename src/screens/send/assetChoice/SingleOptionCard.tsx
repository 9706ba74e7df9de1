import type { ImageSource } from 'expo-image';
import { StyleSheet, Text, View } from 'react-native';
import { BlurredContainer } from '@/components/ui/surfaces/BlurredContainer';
import { TokenPicture } from '@/components/assets/TokenPicture';
import { normalizeAssetImageUrl } from '@/services/network/tokens/assetImages';
import { getNetworkConfig } from '@/services/network/networks';
import type { Theme } from '@/theme/theme';
import { useTheme, useThemedStyles } from '@/theme/useTheme';
import { formatAssetBalance } from '@/utils/numbers/formatting';
import type { SendAssetOption } from '@/screens/send/form/assetOptions';
import { NetworkLabel } from '@/components/networks/NetworkLabel';

/** The selected asset when there is no other to choose. */
export function SingleOptionCard({ option }: { option: SendAssetOption }) {
  const styles = useThemedStyles(createStyles);
  const { borderRadius } = useTheme().theme;
  const { networkId, assetId, name, symbol, balance, decimals } = option;
  const picture =
    assetId === 0
      ? (getNetworkConfig(networkId).nativeTokenImage as ImageSource)
      : normalizeAssetImageUrl(option.imageUrl);
  return (
    <BlurredContainer variant="light" borderRadius={borderRadius.lg} style={styles.card}>
      <TokenPicture pictures={[picture]} size={44} />
      <View style={styles.texts}>
        <View style={styles.line}>
          <Text numberOfLines={1} style={styles.name}>
            {name}
          </Text>
          <NetworkLabel networkId={networkId} />
        </View>
        <View style={styles.line}>
          <Text numberOfLines={1} style={styles.symbol}>
            {symbol}
          </Text>
          <Text numberOfLines={1} style={styles.balance}>
            {formatAssetBalance(balance, decimals)} {symbol}
          </Text>
        </View>
        {assetId !== 0 && <Text style={styles.id}>ID: {assetId}</Text>}
      </View>
    </BlurredContainer>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    card: { flexDirection: 'row', alignItems: 'center', gap: spacing.md, padding: spacing.md },
    texts: { flex: 1 },
    line: {
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      gap: spacing.sm,
    },
    name: { ...typography.body, flexShrink: 1, fontWeight: '600', color: colors.text },
    symbol: { ...typography.bodySmall, flexShrink: 1, color: colors.textSecondary },
    balance: { ...typography.bodySmall, flexShrink: 1, fontWeight: '600', color: colors.text },
    id: { ...typography.caption, color: colors.textMuted },
  });
