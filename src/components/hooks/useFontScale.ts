import { useWindowDimensions } from 'react-native';

/** The user's text size, for sizes that depend on a text. `max` is the text's `maxFontSizeMultiplier`. */
export const useFontScale = (max = Infinity): number =>
  Math.min(useWindowDimensions().fontScale, max);
