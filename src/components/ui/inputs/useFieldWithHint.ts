import { useWindowDimensions } from 'react-native';

/** What a field needs to show a hint of a few words whole. */
const WIDTH = 240;

/** For a field in a row that wraps: where too little is left beside it for its hint, it takes a line of its own. */
export const useFieldWithHint = () =>
  ({
    flexGrow: 1,
    flexShrink: 1,
    flexBasis: WIDTH * useWindowDimensions().fontScale,
  }) as const;
