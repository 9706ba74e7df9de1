/*
 * Draws four empty tiles under a label for the screen reader while NFTs are loading. The sizes
 * come from `useGridSize`, as the width of the real tiles does, so the placeholders follow the
 * width of the app and the font scale.
 */
import { StyleSheet, View } from 'react-native';

import { Skeleton, SkeletonGroup } from '@/components/ui/surfaces/Skeleton';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';
import { gap, useGridSize } from '@/components/nft/useGridSize';

const tiles = [0, 1, 2, 3];

/** Placeholders in the same places as the tiles. */
export function NFTGridSkeleton({ label }: { label: string }) {
  const styles = useThemedStyles(createStyles);
  const { tileWidth, tileHeight } = useGridSize();
  return (
    <SkeletonGroup label={label}>
      <View style={styles.grid}>
        {tiles.map((tile) => (
          <View key={tile} style={[styles.tile, { width: tileWidth, height: tileHeight }]}>
            <View style={[styles.picture, { height: tileWidth }]} />
            <Skeleton width="80%" height={14} />
            <Skeleton width="30%" height={10} />
          </View>
        ))}
      </View>
    </SkeletonGroup>
  );
}

/**
 * Two tiles and three gaps fill the width exactly, so `space-between` leaves one `gap` in the
 * middle. With a width of 400 and a gap of 20, a tile is (400 - 60) / 2 = 170 wide.
 */
const createStyles = ({ colors, spacing, borderRadius }: Theme) =>
  StyleSheet.create({
    grid: {
      flexDirection: 'row',
      flexWrap: 'wrap',
      justifyContent: 'space-between',
      paddingHorizontal: gap,
    },
    tile: { gap: spacing.sm, marginBottom: gap },
    picture: { borderRadius: borderRadius.lg, backgroundColor: colors.unfilled },
  });
