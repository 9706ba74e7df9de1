import Ionicons from '@expo/vector-icons/Ionicons';
import type { StyleProp, TextStyle } from 'react-native';

export type IconName = keyof typeof Ionicons.glyphMap;

interface IconProps {
  name: IconName;
  size?: number;
  color: string;
  style?: StyleProp<TextStyle>;
}

/** An icon that screen readers ignore. If there is no text beside it, label its parent. */
export const Icon = (props: IconProps) => (
  <Ionicons {...props} accessible={false} aria-hidden importantForAccessibility="no" />
);
