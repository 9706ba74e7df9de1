import { StyleSheet, View } from 'react-native';
import { useLiveRegion } from '@/components/hooks/useLiveRegion';
import { PIN_LENGTH } from '@/services/keyStore/pin/pin';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';

/** Shows how many digits are entered. Screen readers announce each change. */
export function PinDots({ filled }: { filled: number }) {
  const styles = useThemedStyles(createStyles);
  const label = `${filled} of ${PIN_LENGTH} digits entered`;
  return (
    <View accessible accessibilityLabel={label} {...useLiveRegion(label)} style={styles.row}>
      {Array.from({ length: PIN_LENGTH }, (_, i) => (
        <View key={i} style={[styles.dot, i < filled && styles.filled]} />
      ))}
    </View>
  );
}

const DOT = 16;

const createStyles = ({ colors, spacing }: Theme) =>
  StyleSheet.create({
    row: { flexDirection: 'row', justifyContent: 'center', gap: spacing.md },
    dot: {
      width: DOT,
      height: DOT,
      borderRadius: DOT / 2,
      borderWidth: 1.5,
      borderColor: colors.textMuted,
    },
    filled: { backgroundColor: colors.primary, borderColor: colors.primary },
  });
