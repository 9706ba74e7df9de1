import { StyleSheet } from 'react-native';
import { BlurredContainer } from '@/components/ui/surfaces/BlurredContainer';
import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { Icon } from '@/components/ui/Icon';
import { Skeleton, SkeletonGroup } from '@/components/ui/surfaces/Skeleton';
import { LiveText } from '@/components/ui/content/LiveText';
import type { Theme } from '@/theme/theme';
import { useTheme, useThemedStyles } from '@/theme/useTheme';
import type { NetworkId } from '@/services/network/networks';
import { NetworkAssetSelector } from './NetworkAssetSelector';
import type { useSendOptions } from '@/screens/send/hooks/useSendOptions';

interface AssetChoiceProps {
  assets: ReturnType<typeof useSendOptions>;
  onSelect: (networkId: NetworkId, assetId: number) => void;
  disabled: boolean;
}

/** The assets to choose from, with a notice if some could not be loaded or are not held. */
export function AssetChoice({ assets, onSelect, disabled }: AssetChoiceProps) {
  const styles = useThemedStyles(createStyles);
  const { colors, borderRadius } = useTheme().theme;
  const { options, selected, isLoading, notice, reload } = assets;
  if (isLoading && options.length === 0) {
    return (
      <SkeletonGroup label="Loading your balance">
        <Skeleton width="100%" height={cardHeight} />
      </SkeletonGroup>
    );
  }
  return (
    <>
      <NetworkAssetSelector
        options={options}
        selectedAssetId={selected?.assetId}
        selectedNetworkId={selected?.networkId}
        onSelect={onSelect}
        disabled={disabled}
      />
      {notice && (
        <BlurredContainer variant="light" borderRadius={borderRadius.lg} style={styles.notice}>
          <Icon name="alert-circle-outline" size={20} color={colors.warning} />
          <LiveText style={styles.text}>{notice.text}</LiveText>
          {notice.canRetry && (
            <GlassButton variant="secondary" size="sm" label="Try Again" onPress={reload} />
          )}
        </BlurredContainer>
      )}
    </>
  );
}

const cardHeight = 84;

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    notice: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm, padding: spacing.md },
    text: { ...typography.bodySmall, flex: 1, color: colors.textSecondary },
  });
