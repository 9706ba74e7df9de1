import { blend, withReadableText } from './contrast';
import { generateThemeFromColors } from './nft/nftPalette';
import { darkTheme, lightTheme, type Theme, type ThemeMode } from './theme';
import type { ThemeSettings } from './settings/themeSettings';

export function activeTheme(settings: ThemeSettings, mode: ThemeMode): Theme {
  const theme = nftTheme(settings, mode) ?? (mode === 'dark' ? darkTheme : lightTheme);
  return withReadableText(theme, theme.backgroundImageUrl ? seenOfPicture(settings, mode) : []);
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

/** The veil that lies over the whole picture, stronger or weaker as the user likes it. */
export const pictureVeil = (mode: ThemeMode, intensity: number): string =>
  mode === 'dark'
    ? `rgba(10, 10, 15, ${0.8 * intensity})`
    : `rgba(255, 255, 255, ${0.7 * intensity})`;

/** The picture's average colour under the veil, bare and through a pane of glass. */
function seenOfPicture({ nftColors, nftOverlayIntensity }: ThemeSettings, mode: ThemeMode) {
  const bare = blend(pictureVeil(mode, nftOverlayIntensity), nftColors!.background);
  const glass = mode === 'dark' ? 'rgba(0, 0, 0, 0.4)' : 'rgba(255, 255, 255, 0.3)';
  return [bare, blend(glass, bare)];
}
