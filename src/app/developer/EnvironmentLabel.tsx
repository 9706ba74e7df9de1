import { StyleSheet, Text, View } from 'react-native';
import { isLive } from '@/platform/environment';
import { useThemeColors } from '@/theme/useTheme';

/** Says at the edge of every screen whether this is play money: a development build can't be told by its looks. */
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
