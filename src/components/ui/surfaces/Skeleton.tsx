import { type ReactNode, useEffect } from 'react';
import { type DimensionValue, View } from 'react-native';
import Animated, {
  useAnimatedStyle,
  useReducedMotion,
  useSharedValue,
  withRepeat,
  withTiming,
} from 'react-native-reanimated';
import { useTheme } from '@/theme/useTheme';

interface SkeletonGroupProps {
  /** What is being loaded, for screen readers. */
  label: string;
  children: ReactNode;
}

/** Contains the placeholders of loading content, and pulses. */
export function SkeletonGroup({ label, children }: SkeletonGroupProps) {
  const reduceMotion = useReducedMotion();
  const opacity = useSharedValue(1);
  const pulse = useAnimatedStyle(() => ({ opacity: opacity.get() }));

  useEffect(() => {
    if (!reduceMotion) opacity.set(withRepeat(withTiming(0.45, { duration: 800 }), -1, true));
  }, [opacity, reduceMotion]);

  return (
    <Animated.View
      accessible
      accessibilityLabel={label}
      accessibilityState={{ busy: true }}
      style={pulse}
    >
      {children}
    </Animated.View>
  );
}

interface SkeletonProps {
  width: DimensionValue;
  height: number;
  isRound?: boolean;
}

/** A placeholder of the same size as the loading content. */
export function Skeleton({ width, height, isRound = false }: SkeletonProps) {
  const { theme } = useTheme();
  return (
    <View
      style={{
        width,
        height,
        borderRadius: isRound ? height / 2 : Math.min(height / 2, theme.borderRadius.sm),
        backgroundColor: theme.colors.unfilled,
      }}
    />
  );
}
