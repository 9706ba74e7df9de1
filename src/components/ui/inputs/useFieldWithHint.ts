import { useWindowDimensions } from 'react-native';

/** The width that a placeholder of a few words needs. */
const PLACEHOLDER_WIDTH = 240;

/**
 * The style of a text field in a row that wraps: the field moves to its own line if its placeholder would not fit.
 */
export const useFieldWithHint = () =>
  ({
    flexGrow: 1,
    flexShrink: 1,
    flexBasis: PLACEHOLDER_WIDTH * useWindowDimensions().fontScale,
  }) as const;
