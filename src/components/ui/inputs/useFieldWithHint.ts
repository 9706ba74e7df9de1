import { useWindowDimensions } from 'react-native';

/**
 * The style of a text field in a row that wraps: the field gets its own line if its placeholder, which is `width` wide
 * with the field's icon and padding, would not fit.
 */
export const useFieldWithHint = (width: number) =>
  ({
    flexGrow: 1,
    flexBasis: width * useWindowDimensions().fontScale,
    maxWidth: '100%',
  }) as const;
