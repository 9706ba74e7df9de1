import {
  extractColorsWithPalettes,
  normalizeColor,
  type ColorPalette,
  type ExtractedColors,
} from '@/theme/nft/imageColors';
import type { ThemeMode } from '@/theme/theme';
import {
  DEFAULT_OVERLAY_INTENSITY,
  type NftThemeData,
  type NftThemeRecord,
  storedTheme,
} from './storedTheme';
import * as storage from './themeStorage';

/** The user's choice; "system" follows the phone. */
export type ThemeChoice = 'light' | 'dark' | 'system';

export interface ThemeSettings {
  themeMode: ThemeChoice;
  nftThemeData: NftThemeData | null;
  nftColors: ExtractedColors | null;
  nftPalettes: ColorPalette[];
  selectedPaletteIndex: number;
  nftThemeEnabled: boolean;
  nftBackgroundEnabled: boolean;
  /** The intensity of the overlay on the background picture, from 0 to 1. */
  nftOverlayIntensity: number;
}

const noNft = {
  nftThemeData: null,
  nftColors: null,
  nftPalettes: [],
  selectedPaletteIndex: 0,
  nftBackgroundEnabled: true,
};

export const initialThemeSettings: ThemeSettings = {
  themeMode: 'system',
  ...noNft,
  nftThemeEnabled: false,
  nftOverlayIntensity: DEFAULT_OVERLAY_INTENSITY,
};

type Apply = (settings: Partial<ThemeSettings>) => void;

/** Reads the stored settings and applies each as soon as it is loaded. Never rejects. */
export async function loadThemeSettings(apply: Apply): Promise<void> {
  try {
    const stored = await storedTheme.themeMode.load();
    if (stored === 'nft') return await migrateNftMode(apply);
    apply({ themeMode: stored ?? 'system' });
    await loadNft(apply, await storage.loadNFTTheme());
  } catch (error) {
    console.error('Failed to load theme data:', error);
  }
}

/** An earlier version stored "nft" as the mode while an NFT theme was active. */
async function migrateNftMode(apply: Apply): Promise<void> {
  const record = await storage.loadNFTTheme();
  const themeMode = !record ? 'system' : record.preferredMode === 'dark' ? 'dark' : 'light';
  // The mode is written last, so that an interrupted migration is repeated at the next start
  if (record) await storage.saveNFTThemeEnabled(true);
  await storedTheme.themeMode.save(themeMode);
  apply({ themeMode });
  if (record) await loadNft(apply, record);
}

async function loadNft(apply: Apply, record: NftThemeRecord | null): Promise<void> {
  try {
    apply(record ? await readRecord(record) : noNft);
  } catch (error) {
    console.error('Failed to load NFT theme, clearing theme data:', error);
    apply({ ...noNft, nftThemeEnabled: false });
  }
  apply({
    nftThemeEnabled: await storage.loadNFTThemeEnabled(),
    ...(record?.selectedPaletteIndex
      ? {}
      : { selectedPaletteIndex: await storage.loadSelectedPaletteIndex() }),
  });
}

async function readRecord(record: NftThemeRecord): Promise<Partial<ThemeSettings>> {
  const storedPalettes = record.palettes?.length ? record.palettes : null;
  return {
    nftThemeData: record.nftData,
    nftColors: repairColors(record.extractedColors),
    nftPalettes:
      storedPalettes?.map(repairPalette) ?? (await generatePalettes(record.nftData.imageUrl)),
    selectedPaletteIndex: (storedPalettes && Number(record.selectedPaletteIndex)) || 0,
    nftBackgroundEnabled: await storage.loadBackgroundImageEnabled(record.backgroundImageEnabled),
    nftOverlayIntensity: await storage.loadOverlayIntensity(),
  };
}

async function generatePalettes(imageUrl: string): Promise<ColorPalette[]> {
  try {
    return (await extractColorsWithPalettes(imageUrl)).palettes;
  } catch (error) {
    console.error('Failed to generate palettes for existing NFT theme:', error);
    await storage.clearNFTTheme();
    await storage.saveNFTThemeEnabled(false);
    throw error;
  }
}

// The record may come from a backup file, and an invalid colour would crash every screen
const repairColors = (colors: ExtractedColors): ExtractedColors => ({
  ...colors,
  background: normalizeColor(colors.background || colors.dominant),
  dominant: normalizeColor(colors.dominant),
});

const repairPalette = (palette: ColorPalette): ColorPalette => ({
  ...palette,
  primary: normalizeColor(palette.primary),
  secondary: normalizeColor(palette.secondary),
});

export const resolveThemeMode = (choice: ThemeChoice, systemScheme: unknown): ThemeMode =>
  (choice === 'system' ? systemScheme : choice) === 'dark' ? 'dark' : 'light';
