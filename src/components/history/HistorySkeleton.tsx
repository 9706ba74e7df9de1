/*
 * Draws five placeholder rows, a circle beside two bars in each, inside a group labelled as
 * loading, for the time before the transactions are there.
 */
import { StyleSheet, View } from 'react-native';

import { Skeleton, SkeletonGroup } from '@/components/ui/surfaces/Skeleton';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';

const rows = [0, 1, 2, 3, 4];

/** Rows of a history that is still to come. */
export function HistorySkeleton() {
  const styles = useThemedStyles(createStyles);
  return (
    <SkeletonGroup label="Loading transactions...">
      {rows.map((row) => (
        <View key={row} style={styles.row}>
          <Skeleton isRound width={44} height={44} />
          <View style={styles.lines}>
            <Skeleton width="40%" height={16} />
            <Skeleton width="75%" height={12} />
          </View>
        </View>
      ))}
    </SkeletonGroup>
  );
}

/**
 * The 44 wide circle, the gap and the side padding equal those of TransactionListItem, so that the
 * real rows start at the same left edge.
 */
const createStyles = ({ spacing }: Theme) =>
  StyleSheet.create({
    row: { flexDirection: 'row', alignItems: 'center', gap: spacing.md, padding: spacing.md },
    lines: { flex: 1, gap: spacing.sm },
  });
