import { removeStored } from '@/platform/storage/setting';
import { DEFAULT_OVERLAY_INTENSITY, type NftThemeRecord, storedTheme } from './storedTheme';

/** Written by an earlier version; only ever removed. */
const ofEarlierVersion = [
  { key: '@zun_wallet_nft_theme_colors' },
  { key: '@zun_wallet_nft_theme_mode' },
];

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

export const saveThemeMode = (mode: 'light' | 'dark' | 'system') =>
  writing('save theme mode', () => storedTheme.themeMode.save(mode));

export const saveNFTTheme = (chosen: Omit<NftThemeRecord, 'timestamp'>) =>
  writing('save NFT theme', () => {
    const { nftData, extractedColors, theme, preferredMode, ...choices } = chosen;
    const timestamp = Date.now();
    const record = { nftData, extractedColors, theme, preferredMode, timestamp, ...choices };
    return storedTheme.nftTheme.save(record);
  });

export const loadNFTTheme = () =>
  reading('NFT theme', null, async (): Promise<NftThemeRecord | null> => {
    const record = await storedTheme.nftTheme.load();
    if (record === undefined) return null;
    if (record?.nftData && record.extractedColors && record.theme) return record;
    console.warn('Invalid NFT theme data in storage, clearing it');
    await clearNFTTheme();
    return null;
  });

export const clearNFTTheme = () =>
  writing('clear NFT theme', () => removeStored([storedTheme.nftTheme, ...ofEarlierVersion]));

export const loadNFTThemeEnabled = () =>
  reading(
    'NFT theme enabled state',
    false,
    async () => (await storedTheme.nftThemeEnabled.load()) ?? false,
  );

export const saveNFTThemeEnabled = (enabled: boolean) =>
  writing('save NFT theme enabled state', () => storedTheme.nftThemeEnabled.save(enabled));

export const loadSelectedPaletteIndex = () =>
  reading(
    'selected palette index',
    0,
    async () => (await storedTheme.selectedPaletteIndex.load()) ?? 0,
  );

export const saveSelectedPaletteIndex = (index: number) =>
  writing('save selected palette index', () => storedTheme.selectedPaletteIndex.save(index));

/** The stored switch, or the given default where none is storedTheme. */
export const loadBackgroundImageEnabled = (missing = true) =>
  reading(
    'background image enabled state',
    true,
    async () => (await storedTheme.backgroundImageEnabled.load()) ?? missing,
  );

export const saveBackgroundImageEnabled = (enabled: boolean) =>
  writing('save background image enabled state', () =>
    storedTheme.backgroundImageEnabled.save(enabled),
  );

export const loadOverlayIntensity = () =>
  reading(
    'overlay intensity',
    DEFAULT_OVERLAY_INTENSITY,
    async () => (await storedTheme.overlayIntensity.load()) ?? DEFAULT_OVERLAY_INTENSITY,
  );

export const saveOverlayIntensity = (intensity: number) =>
  writing('save overlay intensity', () => storedTheme.overlayIntensity.save(intensity));
