import { useWindowDimensions } from 'react-native';

export { SafeAreaProvider as AppFrame } from 'react-native-safe-area-context';

/** The width of the app's content. On phones that is the width of the window. */
export const useAppWidth = (): number => useWindowDimensions().width;
