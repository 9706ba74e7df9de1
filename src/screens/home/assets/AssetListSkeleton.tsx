/*
 * Draws grey placeholders in the shape of asset rows, with a text below them, for the time in
 * which the list is loading.
 */
import { StyleSheet, Text, View } from 'react-native';

import { Skeleton, SkeletonGroup } from '@/components/ui/surfaces/Skeleton';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';

/**
 * Only the length matters for the look: four entries draw four rows. The numbers also serve as
 * React keys, so they have to differ.
 */
const rows = [0, 1, 2, 3];

/** Rows of assets that are still to come. */
export function AssetListSkeleton() {
  const styles = useThemedStyles(createStyles);
  return (
    <SkeletonGroup label="Loading assets...">
      {rows.map((row) => (
        <View key={row} style={styles.row}>
          <Skeleton isRound width={44} height={44} />
          <View style={styles.lines}>
            <Skeleton width="45%" height={16} />
            <Skeleton width="100%" height={12} />
          </View>
        </View>
      ))}
      <Text style={styles.text}>Loading assets...</Text>
    </SkeletonGroup>
  );
}

/**
 * The lines take the width that the round picture leaves, so their widths of 45% and 100% are
 * shares of that remainder and not of the whole row.
 */
const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    row: { flexDirection: 'row', alignItems: 'center', gap: spacing.md, padding: spacing.md },
    lines: { flex: 1, gap: spacing.sm },
    text: { ...typography.bodySmall, textAlign: 'center', color: colors.textMuted },
  });
