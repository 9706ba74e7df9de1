import { useAppWidth } from '@/platform/views/AppFrame';
import { useFontScale } from './useFontScale';

/**
 * The app's width divided by the user's text size, for deciding what fits side by side. `usedWidth` is the width of
 * margins and pictures, which is subtracted first. `maxScale` is the text's `maxFontSizeMultiplier`.
 */
export const useScaledWidth = (usedWidth = 0, maxScale = Infinity): number =>
  (useAppWidth() - usedWidth) / useFontScale(maxScale);

/** Below this `useScaledWidth()`, a picture, a name and an amount hardly fit side by side. */
export const NARROW = 290;
