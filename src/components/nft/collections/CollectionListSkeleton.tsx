/*
 * Draws three rows of grey shapes and a line of text while collections are loading. Each row
 * imitates `CollectionListItem`: a square of 64 for the picture and two bars for the texts.
 */
import { StyleSheet, Text, View } from 'react-native';

import { Skeleton, SkeletonGroup } from '@/components/ui/surfaces/Skeleton';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';
import { gap } from '@/components/nft/useGridSize';

const rows = [0, 1, 2];

/** Placeholders for collections that are being loaded. */
export function CollectionListSkeleton() {
  const styles = useThemedStyles(createStyles);
  return (
    <SkeletonGroup label="Loading collections...">
      {rows.map((row) => (
        <View key={row} style={styles.row}>
          <Skeleton width={64} height={64} />
          <View style={styles.lines}>
            <Skeleton width="60%" height={16} />
            <Skeleton width="40%" height={12} />
          </View>
        </View>
      ))}
      <Text style={styles.text}>Loading collections...</Text>
    </SkeletonGroup>
  );
}

/**
 * Padding, gap and bottom margin repeat those of the row in `CollectionListItem`; change them
 * together, or the content shifts when the real rows appear. The side margin is set here as well.
 */
const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    row: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing.md,
      marginBottom: spacing.sm,
      marginHorizontal: gap,
      padding: spacing.sm,
    },
    lines: { flex: 1, gap: spacing.sm },
    text: { ...typography.bodySmall, textAlign: 'center', color: colors.textMuted },
  });
