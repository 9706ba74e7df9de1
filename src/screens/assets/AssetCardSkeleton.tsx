import { StyleSheet, View } from 'react-native';

import { GlassCard } from '@/components/ui/surfaces/GlassCard';
import { Skeleton, SkeletonGroup } from '@/components/ui/surfaces/Skeleton';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';

/** A placeholder with the height of `AssetCard`. */
export function AssetCardSkeleton() {
  const styles = useThemedStyles(createStyles);
  return (
    <GlassCard padding="lg">
      <SkeletonGroup label="Loading balance...">
        <View style={styles.card}>
          <Skeleton isRound width={56} height={56} />
          <Skeleton width="30%" height={16} />
          <Skeleton width="60%" height={32} />
          <Skeleton width="25%" height={16} />
        </View>
      </SkeletonGroup>
    </GlassCard>
  );
}

const createStyles = ({ spacing }: Theme) =>
  StyleSheet.create({ card: { alignItems: 'center', gap: spacing.md } });
