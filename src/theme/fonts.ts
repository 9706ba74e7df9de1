import Ionicons from '@expo/vector-icons/Ionicons';
import { useFonts } from 'expo-font';

/** True as soon as icons can be drawn. A font that fails to load must not keep the wallet shut. */
export function useFontsReady(): boolean {
  const [loaded, error] = useFonts(Ionicons.font);
  return loaded || error !== null;
}
