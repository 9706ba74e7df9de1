import { Easing } from 'react-native-reanimated';

export const springConfigs = {
  snappy: { damping: 20, stiffness: 400, mass: 0.8 },
  smooth: { damping: 25, stiffness: 200, mass: 1 },
  bouncy: { damping: 12, stiffness: 180, mass: 0.8 },
  gentle: { damping: 30, stiffness: 150, mass: 1.2 },
};

export const timingConfigs = {
  instant: { duration: 100, easing: Easing.ease },
  fast: { duration: 150, easing: Easing.out(Easing.ease) },
  normal: { duration: 250, easing: Easing.inOut(Easing.ease) },
  slow: { duration: 400, easing: Easing.inOut(Easing.cubic) },
  shimmer: { duration: 1500, easing: Easing.linear },
};

/** Milliseconds before a list item starts to appear, so that the items appear one after another. */
export const getStaggerDelay = (index: number, step = 50, maximum = 500): number =>
  Math.min(index * step, maximum);
