import { useWindowDimensions } from 'react-native';
import { useAppWidth } from '@/platform/views/AppFrame';

/**
 * How wide the app is for its texts, without the points that margins and pictures take: the larger
 * somebody reads, the less fits beside each other.
 */
export const useScaledWidth = (usedWidth = 0): number =>
  (useAppWidth() - usedWidth) / useWindowDimensions().fontScale;

/** Below this a picture, a name and an amount hardly share the width of a phone. */
export const NARROW = 290;
