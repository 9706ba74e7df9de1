/*
 * Places a small coloured circle with an icon over a corner of the avatar. It is positioned
 * absolutely, so its parent must have the avatar's bounds.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

import { useThemeColors } from '@/theme/useTheme';

interface AvatarBadgeProps {
  corner: 'top' | 'bottom';
  diameter: number;
  color: string;
  children: ReactNode;
}

const BORDER = 2;

/** A small circle that slightly overlaps the avatar's right edge. */
export function AvatarBadge({ corner, diameter, color, children }: AvatarBadgeProps) {
  const { card } = useThemeColors();
  // The width includes the border on both sides: a diameter of 12 leaves 8 points inside the ring.
  const position = { width: diameter, height: diameter, [corner]: -BORDER };
  return (
    <View
      style={[
        styles.mark,
        position,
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
    right: -BORDER,
    borderWidth: BORDER,
    alignItems: 'center',
    justifyContent: 'center',
  },
});
