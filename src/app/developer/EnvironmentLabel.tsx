import { StyleSheet, Text, View } from 'react-native';
import { isLive } from '@/platform/environment';
import { useThemeColors } from '@/theme/useTheme';

/** Shows at the edge of the screen whether a development build uses the devnet or the live networks. */
export function EnvironmentLabel() {
  const { error, textMuted, background } = useThemeColors();
  return (
    <View style={styles.edge} pointerEvents="none">
      <Text
        allowFontScaling={false}
        style={[styles.mark, { color: background, backgroundColor: isLive ? error : textMuted }]}
      >
        {isLive ? 'Live networks: real money' : 'Devnet'}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  edge: {
    ...StyleSheet.absoluteFill,
    zIndex: 1,
    alignItems: 'flex-end',
    justifyContent: 'center',
  },
  mark: {
    fontSize: 9,
    lineHeight: 12,
    paddingHorizontal: 6,
    transformOrigin: 'bottom right',
    transform: [{ translateY: -12 }, { rotate: '-90deg' }],
  },
});
