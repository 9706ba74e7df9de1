import Ionicons from '@expo/vector-icons/Ionicons';
import { useFonts } from 'expo-font';

/** True once the icon font has loaded. Also true when that fails, so that the wallet still opens. */
export function useFontsReady(): boolean {
  const [loaded, error] = useFonts(Ionicons.font);
  return loaded || error !== null;
}
