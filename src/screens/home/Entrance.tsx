import type { ReactNode } from 'react';
import Animated from 'react-native-reanimated';

import { useEntrance } from '@/components/ui/motion/useEntrance';

/** The parts of the screen move in one after the other. */
export const useHomeEntrance = (place: number) =>
  useEntrance({ from: 20, duration: 400, delay: 100 * place });

export const Entrance = ({ place, children }: { place: number; children: ReactNode }) => (
  <Animated.View style={useHomeEntrance(place)}>{children}</Animated.View>
);
