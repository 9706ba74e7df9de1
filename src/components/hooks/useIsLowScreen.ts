import { useWindowDimensions } from 'react-native';

/** Whether the screen is so low that margins and pictures take the space that its texts need. */
export const useIsLowScreen = (enough = 640): boolean => useWindowDimensions().height < enough;
