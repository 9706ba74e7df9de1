import Ionicons from '@expo/vector-icons/Ionicons';
import type { StyleProp, TextStyle } from 'react-native';

export type IconName = keyof typeof Ionicons.glyphMap;

interface IconProps {
  name: IconName;
  size?: number;
  color: string;
  style?: StyleProp<TextStyle>;
}

/** A glyph beside or in place of a text. Screen readers pass it over: label what it stands in. */
export const Icon = (props: IconProps) => (
  <Ionicons {...props} accessible={false} aria-hidden importantForAccessibility="no" />
);
