import { StyleSheet } from 'react-native';
import { BlurredContainer } from '@/components/ui/surfaces/BlurredContainer';
import { Skeleton, SkeletonGroup } from '@/components/ui/surfaces/Skeleton';
import { RetryNotice } from '@/components/ui/content/RetryNotice';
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
  const { borderRadius } = useTheme().theme;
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
          <RetryNotice text={notice.text} onRetry={notice.canRetry ? reload : undefined} />
        </BlurredContainer>
      )}
    </>
  );
}

const cardHeight = 84;

const createStyles = ({ spacing }: Theme) =>
  StyleSheet.create({
    notice: { padding: spacing.md, paddingTop: spacing.sm }, // the notice has a margin at the top
  });
