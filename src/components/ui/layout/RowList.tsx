import {
  memo,
  type ReactElement,
  type ReactNode,
  startTransition,
  useEffect,
  useState,
} from 'react';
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

interface RowListProps<Row> extends Omit<ScrollViewProps, 'children' | 'onScroll'> {
  rows: readonly Row[];
  /** The same for every row. */
  rowHeight: number;
  /** Keep it the same between drawings, or all rows are drawn with each of them. */
  renderRow: (row: Row) => ReactElement;
  /** Of the box around all rows. May be animated. */
  rowsStyle?: StyleProp<AnimatedStyle<ViewStyle>>;
  /** What stands above and below the rows and scrolls with them. */
  header?: ReactNode;
  footer?: ReactNode;
}

/** Rows drawn ahead of those on screen, on either side. */
const AHEAD = 6;
/** So many are drawn together, and in between frames unless they are late. */
const STEP = 2;

/**
 * A long list whose rows are all equally high. Only those near the screen exist: one that leaves at one end comes
 * back at the other with new texts. Nothing has to be measured, which makes it scroll more smoothly than a list for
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
  const slots = Math.min(rows.length, Math.ceil(height / rowHeight) + 2 * AHEAD);
  const start = Math.min(first, rows.length - slots);
  const drawnSlots = useGrowingCount(slots);

  return (
    <ScrollView
      scrollEventThrottle={16}
      onScroll={({ nativeEvent }) => {
        const top = Math.floor((nativeEvent.contentOffset.y - headerHeight) / rowHeight);
        const next = Math.max(0, top - AHEAD);
        const distance = Math.abs(next - first);
        if (distance > AHEAD) setFirst(next);
        else if (distance >= STEP || next === 0) startTransition(() => setFirst(next));
      }}
      {...scrollView}
    >
      <View onLayout={({ nativeEvent }) => setHeaderHeight(nativeEvent.layout.height)}>
        {header}
      </View>
      <Animated.View style={[rowsStyle, { height: rows.length * rowHeight }]}>
        {Array.from({ length: drawnSlots }, (_, slot) => {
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

/**
 * Rises to `count` a few with each frame: a whole screen of new rows at once would stop a slow phone. The list's
 * very first frame is left to its header.
 */
function useGrowingCount(count: number): number {
  const [drawn, setDrawn] = useState<number>();
  const current = drawn === undefined ? 0 : Math.min(drawn + STEP, count);
  useEffect(() => {
    const frame = requestAnimationFrame(() => startTransition(() => setDrawn(current)));
    return () => cancelAnimationFrame(frame);
  }, [current]);
  return current;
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
