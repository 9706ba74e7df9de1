import { useWindowDimensions } from 'react-native';

const MIN_WINDOW_HEIGHT = 480;

/**
 * Whether both a field and a button have room above the keyboard. In a low window, such as one half of a split screen,
 * only the field has.
 */
export const useHasRoomForButton = () => useWindowDimensions().height >= MIN_WINDOW_HEIGHT;
