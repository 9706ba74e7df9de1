import { choice, flag, number, record, setting } from '@/platform/storage/setting';
import type { ColorPalette, ExtractedColors } from '@/theme/nft/imageColors';
import type { Theme, ThemeMode } from '@/theme/theme';
import { isObject, asObject, asText } from '@/utils/json/untrustedJson';

export const DEFAULT_OVERLAY_INTENSITY = 0.5;

/** The NFT whose picture defines the app's colours. */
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
  /** This and the following are missing in records of earlier versions. */
  palettes?: ColorPalette[];
  selectedPaletteIndex?: number;
  backgroundImageEnabled?: boolean;
}

/** Invalid colours are accepted here, as they are replaced when the record is loaded. */
function validateRecord(value: unknown): NftThemeRecord | undefined {
  const { nftData, extractedColors, theme, palettes = [] } = asObject(value);
  const { imageUrl, nftName, tokenId, contractId } = asObject(nftData);
  const isValid =
    [imageUrl, nftName, tokenId].every((text) => typeof text === 'string') &&
    typeof contractId === 'number' &&
    [extractedColors, theme].every(isObject) &&
    Array.isArray(palettes) &&
    palettes.every((palette) => asText(asObject(palette).name));
  return isValid ? (value as NftThemeRecord) : undefined;
}

/** Part of the list in `services/preferences/settings`. A reset deletes the NFT: it leads to its owner's address. */
export const storedTheme = {
  // An earlier version stored "nft" while an NFT theme was active
  themeMode: setting('@zun_wallet_theme_mode', choice('light', 'dark', 'system', 'nft'), {
    backupPath: 'settings.theme.mode',
    backupDefault: 'system',
  }),
  nftTheme: setting('@zun_wallet_nft_theme', record(validateRecord), {
    backupPath: 'settings.theme.nftTheme',
    deletedOnReset: true,
  }),
  nftThemeEnabled: setting('@zun_wallet_nft_theme_enabled', flag, {
    backupPath: 'settings.theme.nftThemeEnabled',
    backupDefault: false,
    deletedOnReset: true,
  }),
  selectedPaletteIndex: setting('@zun_wallet_nft_theme_palette_index', number(), {
    backupPath: 'settings.theme.selectedPaletteIndex',
    backupDefault: 0,
    deletedOnReset: true,
  }),
  backgroundImageEnabled: setting('@zun_wallet_nft_theme_background_enabled', flag, {
    backupPath: 'settings.theme.backgroundImageEnabled',
    backupDefault: true,
    deletedOnReset: true,
  }),
  overlayIntensity: setting('@zun_wallet_nft_theme_overlay_intensity', number(0, 1), {
    backupPath: 'settings.theme.overlayIntensity',
    backupDefault: DEFAULT_OVERLAY_INTENSITY,
    deletedOnReset: true,
  }),
};
