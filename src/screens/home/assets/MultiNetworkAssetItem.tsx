/*
 * Draws one asset as a pressable row with its picture, three lines of text and the badges of its
 * networks. The texts are derived from the asset, the native prices and the network filter on each
 * render, and the row keeps no state of its own. Because the component is memoised, it depends on
 * the parent passing the same objects and the same callback as long as nothing has changed.
 */
import { memo, useMemo } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';

import { Icon } from '@/components/ui/Icon';
import { TokenPicture } from '@/components/assets/TokenPicture';
import type { NativePrices } from '@/services/network/balances/assetValues';
import type { MultiNetworkAssetBalance } from '@/services/network/types';
import type { AssetNetworkFilter } from '@/stores/wallet/types';
import type { Theme } from '@/theme/theme';
import { MAX_LABEL_SCALE } from '@/theme/tokens';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';
import { assetPictures } from '@/components/assets/assetPictures';
import { rowPadding } from './useAssetRowHeight';
import { NetworkBadges } from '@/components/networks/NetworkBadges';
import { rowLabel, rowTexts } from '@/components/assets/rowTexts';

export interface MultiNetworkAssetItemProps {
  /**
   * Compared by reference. A changed balance needs a new object, as the row would not notice a
   * change made inside the old one.
   */
  asset: MultiNetworkAssetBalance;
  nativePrices: NativePrices;
  /** Only balances on this network are added up and shown. */
  networkFilter?: AssetNetworkFilter;
  /**
   * Receives the asset, so that one function can serve all rows. It should keep its identity
   * between renders of the parent, because a new function would make the memoised row render
   * again.
   */
  onPress: (asset: MultiNetworkAssetBalance) => void;
}

/** A row of the home screen's asset list. It only renders again when its own data changes. */
export const MultiNetworkAssetItem = memo(function MultiNetworkAssetItem({
  asset,
  nativePrices,
  networkFilter = 'all',
  onPress,
}: MultiNetworkAssetItemProps) {
  const styles = useThemedStyles(createStyles);
  const { textMuted } = useThemeColors();
  // React skips an element that is the same object as last time. A row that renders because of a
  // new price therefore leaves its icon alone, until the colour or the styles change.
  const chevron = useMemo(
    () => <Icon name="chevron-forward" size={14} color={textMuted} style={styles.chevron} />,
    [textMuted, styles],
  );
  // The visible texts and the spoken label both come from this one object, so they can't
  // contradict each other. The network filter is only applied here: the picture is chosen from all
  // source balances, whatever the filter is.
  const texts = rowTexts(asset, nativePrices, networkFilter);
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={rowLabel(texts)}
      onPress={() => onPress(asset)}
      style={({ pressed }) => [styles.row, pressed && styles.pressed]}
    >
      <TokenPicture pictures={assetPictures(asset.imageUrl, asset.sourceBalances)} size={44} />
      <View style={styles.texts}>
        <View style={styles.line}>
          <Text numberOfLines={1} maxFontSizeMultiplier={MAX_LABEL_SCALE} style={styles.name}>
            {texts.name}
          </Text>
          {texts.id && (
            <Text maxFontSizeMultiplier={MAX_LABEL_SCALE} style={styles.id}>
              {texts.id}
            </Text>
          )}
          {chevron}
        </View>
        <View style={styles.line}>
          <Text numberOfLines={1} maxFontSizeMultiplier={MAX_LABEL_SCALE} style={styles.symbol}>
            {texts.symbol}
          </Text>
          <Text numberOfLines={1} maxFontSizeMultiplier={MAX_LABEL_SCALE} style={styles.amount}>
            {texts.amount}
          </Text>
        </View>
        <View style={styles.line}>
          <NetworkBadges networks={texts.networks} />
          <Text numberOfLines={1} maxFontSizeMultiplier={MAX_LABEL_SCALE} style={styles.value}>
            {texts.value}
          </Text>
        </View>
      </View>
    </Pressable>
  );
});

/**
 * The row height is computed elsewhere from the same rowPadding, counted twice, plus one line of
 * body text and two of small body text. The texts of the row are capped at MAX_LABEL_SCALE for the
 * same reason. Another line, font or padding here needs the same change in useAssetRowHeight, or
 * the computed height no longer fits the row.
 */
const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    row: {
      flex: 1,
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing.md,
      paddingHorizontal: spacing.md,
      paddingVertical: rowPadding,
    },
    pressed: { backgroundColor: colors.surfacePressed },
    texts: { flex: 1 },
    line: {
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      gap: spacing.sm,
    },
    name: { ...typography.body, flexShrink: 1, fontWeight: '600', color: colors.text },
    id: { ...typography.caption, marginLeft: 'auto', color: colors.warning },
    // The icon has an empty margin. This aligns its tip with the right edge of the amounts
    chevron: { marginRight: -4 },
    symbol: { ...typography.bodySmall, flexShrink: 1, color: colors.textMuted },
    // Amounts are never truncated. The texts beside them shrink instead
    amount: { ...typography.bodySmall, flexShrink: 0, fontWeight: '600', color: colors.text },
    value: { ...typography.bodySmall, flexShrink: 0, color: colors.textSecondary },
  });
