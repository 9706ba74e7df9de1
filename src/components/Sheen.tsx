/*
 * Lays a white gradient over the top of its parent, fading from `alpha` to nothing across
 * `height`.
 */
import { LinearGradient } from 'expo-linear-gradient';
import { StyleSheet } from 'react-native';

/** The light that falls on the upper edge of a glass element. */
export function Sheen({
  alpha,
  height,
  borderRadius = 0,
}: {
  alpha: number;
  /**
   * A percentage is measured against the parent's height.
   */
  height: number | `${number}%`;
  borderRadius?: number;
}) {
  return (
    <LinearGradient
      colors={[`rgba(255, 255, 255, ${alpha})`, 'rgba(255, 255, 255, 0)']}
      style={[
        styles.top,
        { height, borderTopLeftRadius: borderRadius, borderTopRightRadius: borderRadius },
      ]}
    />
  );
}

/**
 * Without `pointerEvents: 'none'` the sheen would take the touches meant for what lies under it.
 */
const styles = StyleSheet.create({
  top: { position: 'absolute', top: 0, left: 0, right: 0, pointerEvents: 'none' },
});
