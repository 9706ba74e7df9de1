import { StyleSheet, Text, View } from 'react-native';
import Svg, { Circle, Polygon, Rect } from 'react-native-svg';

import {
  type Shape,
  generateColors,
  generatePattern,
  getReadableTextColor,
} from '@/utils/avatarPattern';

interface GeneratedAvatarProps {
  address?: string;
  size: number;
  /** Without the pattern. */
  plain?: boolean;
}

export function GeneratedAvatar({ address, size, plain = false }: GeneratedAvatarProps) {
  const [background] = generateColors(address);
  const color = getReadableTextColor(background);
  // Without an address, the avatar still renders, with `??` as its text.
  const initials = address ? address.slice(0, 2).toUpperCase() : '??';
  return (
    <View style={[styles.disc, { width: size, height: size, backgroundColor: background }]}>
      {!plain && (
        <Svg width={size} height={size} style={StyleSheet.absoluteFill}>
          {generatePattern(address, size).map((shape, index) => (
            <PatternShape key={index} {...shape} />
          ))}
        </Svg>
      )}
      <Text
        allowFontScaling={false}
        style={[styles.initials, { color, fontSize: 0.4 * size, lineHeight: 0.5 * size }]}
      >
        {initials}
      </Text>
    </View>
  );
}

/**
 * Circles are placed by their centre, squares by their top left corner. Whatever is neither is
 * drawn as a polygon.
 */
function PatternShape(shape: Shape) {
  if (shape.kind === 'circle') {
    return <Circle cx={shape.x} cy={shape.y} r={shape.radius} fill={shape.color} />;
  }
  if (shape.kind === 'square') {
    const { x, y, side, color } = shape;
    return <Rect x={x} y={y} width={side} height={side} fill={color} />;
  }
  return <Polygon points={shape.points} fill={shape.color} />;
}

/**
 * `disc` has no corner radius. `AccountAvatar` makes it round by clipping it.
 */
const styles = StyleSheet.create({
  disc: { alignItems: 'center', justifyContent: 'center' },
  initials: {
    fontWeight: '600',
    textShadowColor: 'rgba(0, 0, 0, 0.2)',
    textShadowOffset: { width: 0, height: 1 },
    textShadowRadius: 1,
  },
});
