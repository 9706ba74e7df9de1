import { memo, type ReactElement, type ReactNode, startTransition, useState } from 'react';
import {
  type StyleProp,
  ScrollView,
  type ScrollViewProps,
  StyleSheet,
  View,
  type ViewStyle,
  useWindowDimensions,
} from 'react-native';
import Animated, { type AnimatedStyle } from 'react-native-reanimated';

import { useGrowingCount } from '@/components/hooks/useGrowingCount';

interface RowListProps<Row> extends Omit<ScrollViewProps, 'children' | 'onScroll'> {
  rows: readonly Row[];
  /** All rows have the same height. */
  rowHeight: number;
  /** Must be the same function on each render, otherwise all rows are rendered again. */
  renderRow: (row: Row) => ReactElement;
  /** The style of the container of all rows. May be animated. */
  rowsStyle?: StyleProp<AnimatedStyle<ViewStyle>>;
  /** The header and the footer scroll with the rows. */
  header?: ReactNode;
  footer?: ReactNode;
}

/** The number of rows that are rendered above and below the visible ones. */
const OVERSCAN = 6;
/** The number of rows that are replaced at a time, at low priority unless the user scrolls fast. */
const STEP = 2;

/**
 * A long list of rows with the same height. It renders only those near the visible part: a row that leaves it at one
 * end is reused for a new one at the other. Nothing has to be measured, so it scrolls more smoothly than a list for
 * rows of any height.
 */
export function RowList<Row>({
  rows,
  rowHeight,
  renderRow,
  rowsStyle,
  header,
  footer,
  ...scrollView
}: RowListProps<Row>) {
  const { height } = useWindowDimensions();
  const [headerHeight, setHeaderHeight] = useState(0);
  const [first, setFirst] = useState(0);
  const slots = Math.min(rows.length, Math.ceil(height / rowHeight) + 2 * OVERSCAN);
  const start = Math.min(first, rows.length - slots);
  const renderedSlots = useGrowingCount(slots);

  return (
    <ScrollView
      scrollEventThrottle={16}
      onScroll={({ nativeEvent }) => {
        const top = Math.floor((nativeEvent.contentOffset.y - headerHeight) / rowHeight);
        const next = Math.max(0, top - OVERSCAN);
        const distance = Math.abs(next - first);
        if (distance > OVERSCAN) setFirst(next);
        else if (distance >= STEP || next === 0) startTransition(() => setFirst(next));
      }}
      {...scrollView}
    >
      <View onLayout={({ nativeEvent }) => setHeaderHeight(nativeEvent.layout.height)}>
        {header}
      </View>
      <Animated.View style={[rowsStyle, { height: rows.length * rowHeight }]}>
        {Array.from({ length: renderedSlots }, (_, slot) => {
          const index = start + ((slot - (start % slots) + slots) % slots);
          return (
            <Slot
              key={slot}
              row={rows[index]!}
              top={index * rowHeight}
              height={rowHeight}
              renderRow={renderRow}
            />
          );
        })}
      </Animated.View>
      {footer}
    </ScrollView>
  );
}

interface SlotProps<Row> {
  row: Row;
  top: number;
  height: number;
  renderRow: (row: Row) => ReactElement;
}

const Slot = memo(function Slot<Row>({ row, top, height, renderRow }: SlotProps<Row>) {
  return <View style={[styles.slot, { top, height }]}>{renderRow(row)}</View>;
}) as <Row>(props: SlotProps<Row>) => ReactElement;

const styles = StyleSheet.create({ slot: { position: 'absolute', left: 0, right: 0 } });
