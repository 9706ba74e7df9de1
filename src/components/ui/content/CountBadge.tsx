import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';

import { MAX_FONT_SCALE } from '@/theme/tokens';
import { useTheme } from '@/theme/useTheme';

interface CountBadgeProps {
  count: number;
  /** Shows the badge in red. */
  isUrgent?: boolean;
  style?: StyleProp<ViewStyle>;
}

/**
 * A pill with a number, or nothing for 0. Screen readers don't announce it: add the number to the label of its
 * parent.
 */
export function CountBadge({ count, isUrgent = false, style }: CountBadgeProps) {
  const { colors, gradients } = useTheme().theme;
  if (count <= 0) return null;
  const backgroundColor = isUrgent ? gradients.danger[1] : colors.buttonBackground;
  return (
    <View style={[styles.pill, { backgroundColor }, style]}>
      <Text
        maxFontSizeMultiplier={MAX_FONT_SCALE}
        style={[styles.count, { color: isUrgent ? '#FFFFFF' : colors.buttonText }]}
      >
        {count > 99 ? '99+' : count}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  pill: {
    minWidth: 20,
    height: 20,
    paddingHorizontal: 5,
    borderRadius: 10,
    alignItems: 'center',
    justifyContent: 'center',
  },
  count: { fontSize: 11, fontWeight: '700' },
});
