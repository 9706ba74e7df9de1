import { use, useEffect } from 'react';
import {
  type SharedValue,
  useSharedValue,
  withRepeat,
  withSequence,
  withTiming,
} from 'react-native-reanimated';

import { IsCovered } from '@/components/hooks/IsCovered';
import { useScreenFocus } from '@/components/hooks/useScreenFocus';
import { timingConfigs } from '@/theme/animations';

/**
 * A number that goes from one value to the other and back continuously, in so many milliseconds each way. It rests while
 * something covers the component, as phones would draw each frame nevertheless.
 */
export function usePulse(from: number, to: number, duration: number): SharedValue<number> {
  const level = useSharedValue(from);
  const isCovered = use(IsCovered);
  const isResting = !useScreenFocus() || isCovered;

  useEffect(() => {
    const rest = withTiming(from, timingConfigs.normal);
    const pulse = withRepeat(withTiming(to, { duration }), -1, true);
    level.set(isResting ? rest : withSequence(rest, pulse));
  }, [level, from, to, duration, isResting]);

  return level;
}
