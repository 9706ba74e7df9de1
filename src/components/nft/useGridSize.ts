import { useFontScale } from '@/components/hooks/useFontScale';
import { MAX_LABEL_SCALE, spacing, typography } from '@/theme/tokens';
import { useAppWidth } from '@/platform/views/AppFrame';

/** The space between the tiles, and at the edges of the grid. */
export const gap = spacing.md;

export const COLUMNS = 2;

export function useGridSize() {
  const width = useAppWidth();
  const tileWidth = (width - (COLUMNS + 1) * gap) / COLUMNS;
  const { bodySmall, caption } = typography;
  const textHeight = useFontScale(MAX_LABEL_SCALE) * (bodySmall.lineHeight + caption.lineHeight);
  /** The height of a tile whose name fits on one line, as most do. */
  const tileHeight = tileWidth + spacing.sm + textHeight;
  return { tileWidth, tileHeight };
}
