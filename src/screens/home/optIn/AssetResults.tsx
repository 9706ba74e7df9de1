/*
 * Lists the assets that a search has found and offers to load more of them. It keeps no state: the
 * results and both flags come from the parent, and a chosen asset or a request for more goes back
 * through a callback. Names come from nameOf, which the details of a chosen asset use too, so an
 * asset is called the same in both places.
 */
import { ActivityIndicator, Pressable, StyleSheet, Text, View } from 'react-native';

import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { Icon } from '@/components/ui/Icon';
import { SheetSection } from '@/components/ui/overlays/SheetSection';
import type { NetworkId } from '@/services/network/networks';
import { isKnownToken } from '@/services/network/tokens/lookalikeNames';
import type { AssetRecord } from '@/services/network/types';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';
import { KnownBadge } from './KnownBadge';
import { nameOf } from './useOptIn';

interface AssetResultsProps {
  /**
   * The index of an asset is its React key, so no asset may occur twice, even after more results
   * have been added.
   */
  assets: AssetRecord[];
  networkId: NetworkId;
  /**
   * Adds a plus to the count in the title. With 50 results and more to come it reads "Search
   * Results (50+)", and without more "Search Results (50)".
   */
  hasMore: boolean;
  /**
   * Takes precedence over hasMore. The spinner replaces the button, which therefore can't be
   * pressed again during loading.
   */
  isLoadingMore: boolean;
  onChoose: (asset: AssetRecord) => void;
  onLoadMore: () => void;
}

export function AssetResults({
  assets,
  networkId,
  hasMore,
  isLoadingMore,
  onChoose,
  onLoadMore,
}: AssetResultsProps) {
  const styles = useThemedStyles(createStyles);
  const { primary, textMuted } = useThemeColors();
  // The second line of a row drops a missing unit name before joining, so that no stray bullet is
  // left. Asset 123 with the unit ABC reads "ABC • ID: 123", and without a unit "ID: 123". The
  // badge is decided by the index and the network and not by the name, because several assets can
  // have the same name.
  return (
    <SheetSection title={`Search Results (${assets.length}${hasMore ? '+' : ''})`}>
      <View>
        {assets.map((asset) => (
          <Pressable
            key={asset.index}
            accessibilityRole="button"
            onPress={() => onChoose(asset)}
            style={({ pressed }) => [styles.row, pressed && styles.pressed]}
          >
            <View style={styles.texts}>
              <Text numberOfLines={1} style={styles.name}>
                {nameOf(asset)}
              </Text>
              <Text numberOfLines={1} style={styles.detail}>
                {[asset.params['unit-name'], `ID: ${asset.index}`].filter(Boolean).join(' • ')}
              </Text>
            </View>
            {isKnownToken(asset.index, networkId) && <KnownBadge />}
            <Icon name="chevron-forward" size={18} color={textMuted} />
          </Pressable>
        ))}
      </View>
      {isLoadingMore ? (
        <View style={styles.more}>
          <ActivityIndicator color={primary} />
          <Text style={styles.detail}>Loading more assets...</Text>
        </View>
      ) : (
        hasMore && <GlassButton variant="secondary" label="Load More Assets" onPress={onLoadMore} />
      )}
    </SheetSection>
  );
}

/**
 * The texts take the width that the badge and the chevron leave. A long name is therefore cut off
 * instead of pushing them out of the row.
 */
const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    row: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing.sm,
      minHeight: 60,
      paddingVertical: spacing.sm,
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderBottomColor: colors.border,
    },
    pressed: { backgroundColor: colors.surfacePressed },
    texts: { flex: 1 },
    name: { ...typography.body, fontWeight: '600', color: colors.text },
    detail: { ...typography.bodySmall, color: colors.textSecondary },
    more: {
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'center',
      gap: spacing.sm,
      minHeight: 48,
    },
  });
