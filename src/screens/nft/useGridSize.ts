import { useWindowDimensions } from 'react-native';

import { spacing, typography } from '../../theme/tokens';

/** Between two tiles, and beside them. */
export const gap = spacing.md + spacing.xs;

export const COLUMNS = 2;

/** Every row is as high as any other, so that the grid never moves under the finger. */
export function useGridSize() {
  const { width, fontScale } = useWindowDimensions();
  const tileWidth = (width - (COLUMNS + 1) * gap) / COLUMNS;
  const textHeight =
    fontScale * (2 * typography.bodySmall.lineHeight + typography.caption.lineHeight);
  return { tileWidth, rowHeight: tileWidth + spacing.sm + textHeight + spacing.md };
}
