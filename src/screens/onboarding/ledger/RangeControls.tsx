/*
 * Offers a start index and an account count, with a button that scans the range. The caller owns
 * both numbers: a stepper reports a new value, which shows once it comes back as a prop. During a
 * scan the steppers are disabled and the button shows that it is loading, so the range can't be
 * changed here meanwhile.
 */
import { StyleSheet, View } from 'react-native';

import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { GlassCard } from '@/components/ui/surfaces/GlassCard';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';
import { Stepper } from './Stepper';

export interface RangeControlsProps {
  startIndex: number;
  count: number;
  onChangeStart: (value: number) => void;
  onChangeCount: (value: number) => void;
  onScan: () => void;
  isScanning: boolean;
  /** Whether scanning is the only thing to do, which makes its button the primary one. */
  isFirstStep?: boolean;
}

/**
 * The start moves in fives, from 0 to 5 to 10, while the count changes by one.
 */
const START_STEP = 5;

/** Lets the user choose which derivation indexes to scan. */
export function RangeControls({
  startIndex,
  count,
  onChangeStart,
  onChangeCount,
  onScan,
  isScanning,
  isFirstStep = false,
}: RangeControlsProps) {
  // The lower limits differ because 0 is a valid index, whereas a count of 0 would leave nothing
  // to scan.
  const styles = useThemedStyles(createStyles);
  return (
    <GlassCard>
      <View style={styles.content}>
        <View style={styles.window}>
          <Stepper
            label="Start Index"
            value={startIndex}
            min={0}
            step={START_STEP}
            disabled={isScanning}
            onChange={onChangeStart}
          />
          <View style={styles.line} />
          <Stepper
            label="Account Count"
            value={count}
            min={1}
            step={1}
            disabled={isScanning}
            onChange={onChangeCount}
          />
        </View>
        <GlassButton
          variant={isFirstStep ? 'primary' : 'secondary'}
          label="Scan Accounts"
          loading={isScanning}
          fullWidth
          onPress={onScan}
        />
      </View>
    </GlassCard>
  );
}

/**
 * The line between the steppers needs no height, as children of a row stretch to its height by
 * default.
 */
const createStyles = ({ colors, spacing }: Theme) =>
  StyleSheet.create({
    content: { gap: spacing.md },
    window: { flexDirection: 'row', gap: spacing.md },
    line: { width: StyleSheet.hairlineWidth, backgroundColor: colors.border },
  });
