import { memo } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import Svg, { Path } from 'react-native-svg';

import { useFontScale } from '@/components/hooks/useFontScale';
import { RowList } from '@/components/ui/layout/RowList';
import { DetailCard } from '@/components/ui/rows/DetailRow';
import type { Theme } from '@/theme/theme';
import { MAX_LABEL_SCALE } from '@/theme/tokens';
import { useThemedStyles } from '@/theme/useTheme';
import { formatCurrency } from '@/utils/numbers/formatting';
import { piePaths, type Slice } from './portfolio';

const ROW_HEIGHT = 40;

const renderRow = (slice: Slice) => <LegendRow {...slice} />;

export const AssetDistribution = memo(function AssetDistribution({ slices }: { slices: Slice[] }) {
  const styles = useThemedStyles(createStyles);
  const rowHeight = ROW_HEIGHT * useFontScale(MAX_LABEL_SCALE);
  if (slices.length === 0) return null;
  return (
    <DetailCard title="Asset Distribution">
      <View accessible role="img" aria-label="Pie chart of the assets listed below">
        <Svg width="100%" height={220} viewBox="-1.05 -1.05 2.1 2.1">
          {Array.from(piePaths(slices), ([color, outline]) => (
            <Path key={color} d={outline} fill={color} />
          ))}
        </Svg>
      </View>
      <RowList
        nestedScrollEnabled
        rows={slices}
        rowHeight={rowHeight}
        renderRow={renderRow}
        style={styles.legend}
      />
    </DetailCard>
  );
});

function LegendRow({ label, value, color }: Slice) {
  const styles = useThemedStyles(createStyles);
  return (
    <View style={styles.row}>
      <View style={[styles.dot, { backgroundColor: color }]} />
      <Text numberOfLines={2} maxFontSizeMultiplier={MAX_LABEL_SCALE} style={styles.label}>
        {label}
      </Text>
      <Text maxFontSizeMultiplier={MAX_LABEL_SCALE} style={styles.value}>
        {formatCurrency(value)}
      </Text>
    </View>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    legend: { maxHeight: 300 },
    row: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
    dot: { width: 12, height: 12, borderRadius: 6 },
    label: { ...typography.bodySmall, flex: 1, color: colors.text },
    value: { ...typography.bodySmall, fontWeight: '600', color: colors.text },
  });
