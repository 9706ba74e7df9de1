import { StyleSheet, Text, View } from 'react-native';

import { Skeleton, SkeletonGroup } from '@/components/ui/surfaces/Skeleton';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';

interface ListSkeletonProps {
  /** What is being loaded. */
  label: string;
  /** Otherwise only screen readers announce the label. */
  showsLabel?: boolean;
}

const rows = [0, 1, 2, 3];

/** Placeholders for rows that are being loaded. */
export function ListSkeleton({ label, showsLabel = false }: ListSkeletonProps) {
  const styles = useThemedStyles(createStyles);
  return (
    <SkeletonGroup label={label}>
      {rows.map((row) => (
        <View key={row} style={styles.row}>
          <Skeleton isRound width={44} height={44} />
          <View style={styles.lines}>
            <Skeleton width="40%" height={16} />
            <Skeleton width="75%" height={12} />
          </View>
        </View>
      ))}
      {showsLabel && <Text style={styles.text}>{label}</Text>}
    </SkeletonGroup>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    row: { flexDirection: 'row', alignItems: 'center', gap: spacing.md, padding: spacing.md },
    lines: { flex: 1, gap: spacing.sm },
    text: {
      ...typography.bodySmall,
      paddingBottom: spacing.md,
      textAlign: 'center',
      color: colors.textMuted,
    },
  });
