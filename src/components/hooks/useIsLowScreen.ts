import { useWindowDimensions } from 'react-native';

/** Whether a keypad leaves so little space that the texts above it need all of it. */
export const useIsLowScreen = (): boolean => useWindowDimensions().height < 640;
