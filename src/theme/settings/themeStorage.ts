import { appStorage } from '@/platform/storage/appStorage';
import type { ColorPalette, ExtractedColors } from '@/theme/nft/imageColors';
import type { Theme, ThemeMode } from '@/theme/theme';

export const themeKeys = {
  mode: '@zun_wallet_theme_mode',
  nftTheme: '@zun_wallet_nft_theme',
  nftEnabled: '@zun_wallet_nft_theme_enabled',
  paletteIndex: '@zun_wallet_nft_theme_palette_index',
  backgroundEnabled: '@zun_wallet_nft_theme_background_enabled',
  overlayIntensity: '@zun_wallet_nft_theme_overlay_intensity',
};

/** Written by an earlier version; only ever removed. */
const formerKeys = ['@zun_wallet_nft_theme_colors', '@zun_wallet_nft_theme_mode'];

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

async function reading<T>(what: string, fallback: T, read: () => Promise<T>): Promise<T> {
  try {
    return await read();
  } catch (error) {
    console.error(`Failed to load ${what}:`, error);
    return fallback;
  }
}

async function writing(failure: string, write: () => Promise<void>): Promise<void> {
  try {
    await write();
  } catch (error) {
    console.error(`Failed to ${failure}:`, error);
    throw error;
  }
}

export const saveThemeMode = (mode: string) =>
  writing('save theme mode', () => appStorage.setItem(themeKeys.mode, mode));

export const saveNFTTheme = (record: Omit<NftThemeRecord, 'timestamp'>) =>
  writing('save NFT theme', () => {
    const { nftData, extractedColors, theme, preferredMode, ...choices } = record;
    const timestamp = Date.now();
    return appStorage.setItem(
      themeKeys.nftTheme,
      JSON.stringify({ nftData, extractedColors, theme, preferredMode, timestamp, ...choices }),
    );
  });

export const loadNFTTheme = () =>
  reading('NFT theme', null, async (): Promise<NftThemeRecord | null> => {
    const text = await appStorage.getItem(themeKeys.nftTheme);
    if (!text) return null;
    const record = JSON.parse(text) as Partial<NftThemeRecord> | null;
    if (record?.nftData && record.extractedColors && record.theme) return record as NftThemeRecord;
    console.warn('Invalid NFT theme data in storage, clearing it');
    await clearNFTTheme();
    return null;
  });

export const clearNFTTheme = () =>
  writing('clear NFT theme', () => appStorage.multiRemove([themeKeys.nftTheme, ...formerKeys]));

export const loadNFTThemeEnabled = () =>
  reading(
    'NFT theme enabled state',
    false,
    async () => (await appStorage.getItem(themeKeys.nftEnabled)) === 'true',
  );

export const saveNFTThemeEnabled = (enabled: boolean) =>
  writing('save NFT theme enabled state', () =>
    appStorage.setItem(themeKeys.nftEnabled, String(enabled)),
  );

export const loadSelectedPaletteIndex = () =>
  reading('selected palette index', 0, async () => {
    const index = parseInt((await appStorage.getItem(themeKeys.paletteIndex)) || '0', 10);
    return Number.isNaN(index) ? 0 : index;
  });

export const saveSelectedPaletteIndex = (index: number) =>
  writing('save selected palette index', () =>
    appStorage.setItem(themeKeys.paletteIndex, String(index)),
  );

/** The stored switch, or the given default where none is stored. */
export const loadBackgroundImageEnabled = (missing = true) =>
  reading('background image enabled state', true, async () => {
    const stored = await appStorage.getItem(themeKeys.backgroundEnabled);
    return stored === null ? missing : stored === 'true';
  });

export const saveBackgroundImageEnabled = (enabled: boolean) =>
  writing('save background image enabled state', () =>
    appStorage.setItem(themeKeys.backgroundEnabled, String(enabled)),
  );

export const loadOverlayIntensity = () =>
  reading('overlay intensity', DEFAULT_OVERLAY_INTENSITY, async () => {
    const intensity = parseFloat((await appStorage.getItem(themeKeys.overlayIntensity)) ?? '');
    return Number.isNaN(intensity) ? DEFAULT_OVERLAY_INTENSITY : intensity;
  });

export const saveOverlayIntensity = (intensity: number) =>
  writing('save overlay intensity', () =>
    appStorage.setItem(themeKeys.overlayIntensity, String(intensity)),
  );
