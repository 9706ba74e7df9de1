import { withReadableText } from './contrast';
import { generateThemeFromColors } from './nft/nftPalette';
import { getPictureOverlay, withPictureSurfaces } from './nft/pictureSurfaces';
import { darkTheme, lightTheme, type Theme, type ThemeMode } from './theme';
import type { ThemeSettings } from './settings/themeSettings';

export function activeTheme(settings: ThemeSettings, mode: ThemeMode): Theme {
  const theme = nftTheme(settings, mode) ?? (mode === 'dark' ? darkTheme : lightTheme);
  return theme.backgroundImageUrl
    ? withPictureSurfaces(theme, getPictureOverlay(mode, settings.nftOverlayIntensity))
    : withReadableText(theme);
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
