/*
 * Draws four placeholder tiles in the layout of the NFT grid, with the loading text centred
 * beneath them. The sizes come from useGridSize, so a change to the column count, gap or row
 * height there carries over to the placeholders without an edit here.
 */
import { StyleSheet, Text, View } from 'react-native';

import { Skeleton, SkeletonGroup } from '../../components/Skeleton';
import type { Theme } from '../../theme/theme';
import { useThemedStyles } from '../../theme/useTheme';
import { gap, useGridSize } from './useGridSize';

const tiles = [0, 1, 2, 3];

/** Stands where the tiles will be, each in its place. */
export function NFTGridSkeleton({ text }: { text: string }) {
  const styles = useThemedStyles(createStyles);
  // The picture is as high as the tile is wide, which makes it square. The rest of rowHeight is
  // the room for the two text bars.
  const { tileWidth, rowHeight } = useGridSize();
  return (
    <SkeletonGroup label={text}>
      <View style={styles.grid}>
        {tiles.map((tile) => (
          <View key={tile} style={[styles.tile, { width: tileWidth, height: rowHeight }]}>
            <View style={[styles.picture, { height: tileWidth }]} />
            <Skeleton width="80%" height={14} />
            <Skeleton width="30%" height={10} />
          </View>
        ))}
      </View>
      <Text style={styles.text}>{text}</Text>
    </SkeletonGroup>
  );
}

/**
 * Side padding takes two of the three gaps that useGridSize subtracts from the width, and
 * space-between leaves the third between the two tiles.
 */
const createStyles = ({ colors, spacing, borderRadius, typography }: Theme) =>
  StyleSheet.create({
    grid: {
      flexDirection: 'row',
      flexWrap: 'wrap',
      justifyContent: 'space-between',
      paddingHorizontal: gap,
    },
    tile: { gap: spacing.sm },
    picture: { borderRadius: borderRadius.lg, backgroundColor: colors.border },
    text: { ...typography.bodySmall, textAlign: 'center', color: colors.textMuted },
  });
