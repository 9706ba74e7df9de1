import { useEffect } from 'react';
import { StyleSheet } from 'react-native';
import Animated, {
  Easing,
  useAnimatedStyle,
  useSharedValue,
  withRepeat,
  withSequence,
  withTiming,
} from 'react-native-reanimated';
import { useScreenFocus } from '@/components/hooks/useScreenFocus';
import { timingConfigs } from '@/theme/animations';

const pulse = { duration: 1200, easing: Easing.inOut(Easing.ease) };

/** A slowly pulsing glow behind a button that should attract attention. */
export function ButtonGlow({
  color,
  borderRadius,
  active,
}: {
  color: string;
  borderRadius: number;
  active: boolean;
}) {
  const level = useSharedValue(0.4);
  const isPulsing = useScreenFocus() && active;
  useEffect(() => {
    level.set(
      isPulsing
        ? withRepeat(withSequence(withTiming(0.6, pulse), withTiming(0.3, pulse)), -1)
        : withTiming(0, timingConfigs.normal),
    );
  }, [isPulsing, level]);

  const style = useAnimatedStyle(() => ({ opacity: level.get() }));
  return <Animated.View style={[styles.glow, { backgroundColor: color, borderRadius }, style]} />;
}

const styles = StyleSheet.create({
  glow: { ...StyleSheet.absoluteFill, pointerEvents: 'none', transform: [{ scale: 1.15 }] },
});
