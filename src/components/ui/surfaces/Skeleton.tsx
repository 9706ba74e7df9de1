import type { ReactNode } from 'react';
import { type DimensionValue, View } from 'react-native';
import Animated, { useAnimatedStyle } from 'react-native-reanimated';
import { usePulse } from '@/components/ui/motion/usePulse';
import { useTheme } from '@/theme/useTheme';

interface SkeletonGroupProps {
  /** What is being loaded, for screen readers. */
  label: string;
  children: ReactNode;
}

/** Contains the placeholders of loading content, and pulses. */
export function SkeletonGroup({ label, children }: SkeletonGroupProps) {
  const opacity = usePulse(1, 0.45, 800);
  const pulse = useAnimatedStyle(() => ({ opacity: opacity.get() }));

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
