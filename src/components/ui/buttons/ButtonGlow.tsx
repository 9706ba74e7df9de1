import { StyleSheet } from 'react-native';
import Animated, { useAnimatedStyle } from 'react-native-reanimated';
import { usePulse } from '@/components/ui/motion/usePulse';

/** A slowly pulsing glow behind a button that should attract attention. */
export function ButtonGlow({ color, borderRadius }: { color: string; borderRadius: number }) {
  const level = usePulse(0.3, 0.6, 1200);
  const style = useAnimatedStyle(() => ({ opacity: level.get() }));
  return <Animated.View style={[styles.glow, { backgroundColor: color, borderRadius }, style]} />;
}

const styles = StyleSheet.create({
  glow: { ...StyleSheet.absoluteFill, pointerEvents: 'none', transform: [{ scale: 1.15 }] },
});
