import { choice, flag, number, record, setting } from '@/platform/storage/setting';
import type { ColorPalette, ExtractedColors } from '@/theme/nft/imageColors';
import type { Theme, ThemeMode } from '@/theme/theme';
import { isObject, membersOf, textOf } from '@/utils/json/members';

export const DEFAULT_OVERLAY_INTENSITY = 0.5;

/** The NFT whose picture gives the app its colours. */
export interface NftThemeData {
  contractId: number;
  tokenId: string;
  imageUrl: string;
  nftName: string;
}

export interface NftThemeRecord {
  nftData: NftThemeData;
  extractedColors: ExtractedColors;
  theme: Theme;
  preferredMode: ThemeMode;
  timestamp: number;
  /** The rest is missing in records of earlier versions. */
  palettes?: ColorPalette[];
  selectedPaletteIndex?: number;
  backgroundImageEnabled?: boolean;
}

/** Names and the picture's address are shown as they are; colours that make no sense are repaired. */
function checkedRecord(value: unknown): NftThemeRecord | undefined {
  const { nftData, extractedColors, theme, palettes = [] } = membersOf(value);
  const { imageUrl, nftName, tokenId, contractId } = membersOf(nftData);
  const isSound =
    [imageUrl, nftName, tokenId].every((text) => typeof text === 'string') &&
    typeof contractId === 'number' &&
    [extractedColors, theme].every(isObject) &&
    Array.isArray(palettes) &&
    palettes.every((palette) => textOf(membersOf(palette).name));
  return isSound ? (value as NftThemeRecord) : undefined;
}

/** The theme's part of the list in `services/preferences/settings`. */
export const storedTheme = {
  // An earlier version stored "nft" while an NFT theme was on
  themeMode: setting('@zun_wallet_theme_mode', choice('light', 'dark', 'system', 'nft'), {
    inBackup: 'settings.theme.mode',
    otherwise: 'system',
  }),
  nftTheme: setting('@zun_wallet_nft_theme', record(checkedRecord), {
    inBackup: 'settings.theme.nftTheme',
  }),
  nftThemeEnabled: setting('@zun_wallet_nft_theme_enabled', flag, {
    inBackup: 'settings.theme.nftThemeEnabled',
    otherwise: false,
  }),
  selectedPaletteIndex: setting('@zun_wallet_nft_theme_palette_index', number(), {
    inBackup: 'settings.theme.selectedPaletteIndex',
    otherwise: 0,
  }),
  backgroundImageEnabled: setting('@zun_wallet_nft_theme_background_enabled', flag, {
    inBackup: 'settings.theme.backgroundImageEnabled',
    otherwise: true,
  }),
  overlayIntensity: setting('@zun_wallet_nft_theme_overlay_intensity', number(0, 1), {
    inBackup: 'settings.theme.overlayIntensity',
    otherwise: DEFAULT_OVERLAY_INTENSITY,
  }),
};
