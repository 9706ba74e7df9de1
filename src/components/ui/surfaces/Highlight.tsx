import { LinearGradient } from 'expo-linear-gradient';
import { StyleSheet } from 'react-native';

/** A highlight at the upper edge of a glass element. It fades quickly, to keep the texts below it readable. */
export function Highlight({
  alpha,
  height,
  borderRadius = 0,
}: {
  alpha: number;
  height: number | `${number}%`;
  borderRadius?: number;
}) {
  return (
    <LinearGradient
      colors={[white(alpha), white(alpha / 4), white(0)]}
      locations={[0, 0.35, 1]}
      style={[
        styles.top,
        { height, borderTopLeftRadius: borderRadius, borderTopRightRadius: borderRadius },
      ]}
    />
  );
}

const white = (alpha: number) => `rgba(255, 255, 255, ${alpha})`;

const styles = StyleSheet.create({
  top: { position: 'absolute', top: 0, left: 0, right: 0, pointerEvents: 'none' },
});
