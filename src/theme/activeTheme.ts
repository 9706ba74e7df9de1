import { withReadableText } from './contrast';
import { generateThemeFromColors } from './nftPalette';
import { darkTheme, lightTheme, type Theme, type ThemeMode } from './theme';
import type { ThemeSettings } from './themeSettings';

export function activeTheme(settings: ThemeSettings, mode: ThemeMode): Theme {
  return withReadableText(nftTheme(settings, mode) ?? (mode === 'dark' ? darkTheme : lightTheme));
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
