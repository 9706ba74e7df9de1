/*
 * Draws a round mark over the top or bottom right corner of its parent, with a ring in the card
 * colour that separates it from the picture.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

import { useThemeColors } from '@/theme/useTheme';

interface AvatarMarkProps {
  corner: 'top' | 'bottom';
  diameter: number;
  color: string;
  children: ReactNode;
}

const rim = 2;

/** A small disc at the avatar's right edge, a little beyond it. */
export function AvatarMark({ corner, diameter, color, children }: AvatarMarkProps) {
  const { card } = useThemeColors();
  // `corner` becomes the style key, so `'top'` gives `top: -2`. The ring thus lies just outside
  // the parent's edge.
  const place = { width: diameter, height: diameter, [corner]: -rim };
  return (
    <View
      style={[
        styles.mark,
        place,
        { borderRadius: diameter / 2, borderColor: card, backgroundColor: color },
      ]}
    >
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  mark: {
    position: 'absolute',
    right: -rim,
    borderWidth: rim,
    alignItems: 'center',
    justifyContent: 'center',
  },
});
