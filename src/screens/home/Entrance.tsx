import type { ReactNode } from 'react';
import Animated from 'react-native-reanimated';

import { useEntrance } from '@/components/ui/motion/useEntrance';

/** The sections of the screen appear one after another. */
export const useHomeEntrance = (order: number) =>
  useEntrance({ from: 20, duration: 400, delay: 100 * order });

export const Entrance = ({ order, children }: { order: number; children: ReactNode }) => (
  <Animated.View style={useHomeEntrance(order)}>{children}</Animated.View>
);
