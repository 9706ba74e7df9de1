import { blend, withReadableText } from './contrast';
import { generateThemeFromColors } from './nft/nftPalette';
import { darkTheme, lightTheme, type Theme, type ThemeMode } from './theme';
import type { ThemeSettings } from './settings/themeSettings';

export function activeTheme(settings: ThemeSettings, mode: ThemeMode): Theme {
  const theme = nftTheme(settings, mode) ?? (mode === 'dark' ? darkTheme : lightTheme);
  return withReadableText(
    theme,
    theme.backgroundImageUrl ? getVisiblePictureColors(settings, mode) : [],
  );
}

function nftTheme(settings: ThemeSettings, mode: ThemeMode): Theme | null {
  const { nftThemeData, nftColors, nftPalettes, selectedPaletteIndex } = settings;
  if (!settings.nftThemeEnabled || !nftThemeData || !nftColors) return null;
  const palette = nftPalettes[selectedPaletteIndex] ?? nftPalettes[0];
  if (!palette) {
    console.warn('NFT palettes missing, cannot regenerate theme');
    return null;
  }
  const picture = settings.nftBackgroundEnabled ? nftThemeData.imageUrl : undefined;
  return generateThemeFromColors(nftColors, mode, picture, palette);
}

/** The translucent colour over the background picture. The user chooses its intensity. */
export const getPictureOverlay = (mode: ThemeMode, intensity: number): string =>
  mode === 'dark'
    ? `rgba(10, 10, 15, ${0.8 * intensity})`
    : `rgba(255, 255, 255, ${0.7 * intensity})`;

/** The picture's average colour below the overlay, without and with a glass surface in front. */
function getVisiblePictureColors(
  { nftColors, nftOverlayIntensity }: ThemeSettings,
  mode: ThemeMode,
) {
  const plain = blend(getPictureOverlay(mode, nftOverlayIntensity), nftColors!.background);
  const glass = mode === 'dark' ? 'rgba(0, 0, 0, 0.4)' : 'rgba(255, 255, 255, 0.3)';
  return [plain, blend(glass, plain)];
}
