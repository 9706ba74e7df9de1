import { useWindowDimensions } from 'react-native';

export { SafeAreaProvider as AppFrame } from 'react-native-safe-area-context';

/** How wide the app is: on a phone, as its window. */
export const useAppWidth = (): number => useWindowDimensions().width;
