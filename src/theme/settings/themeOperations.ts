/*
 * Provides the actions that change theme settings, each of which writes to storage before it
 * updates the state through the given callback. Simple settings share one generic setter, which
 * swallows storage errors. Choosing an NFT reads its picture, stores a full record and then resets
 * the related options; it reports its errors to the caller.
 */
import { generateColorPalettes, readImageColors } from '@/theme/nft/imageColors';
import { generateThemeFromColors } from '@/theme/nft/nftPalette';
import type { ThemeMode } from '@/theme/theme';
import type { ThemeContextValue } from '@/theme/ThemeContext';
import { loadThemeSettings, type ThemeSettings } from './themeSettings';
import type { NftThemeData } from './storedTheme';
import * as storage from './themeStorage';

type Operations = Pick<
  ThemeContextValue,
  | 'setThemeMode'
  | 'reloadTheme'
  | 'setNFTTheme'
  | 'setNFTThemeEnabled'
  | 'setNFTBackgroundEnabled'
  | 'setNFTOverlayIntensity'
  | 'setSelectedPaletteIndex'
>;

/** Each setting is stored first and then applied. */
export function themeOperations(
  apply: (changes: Partial<ThemeSettings>) => void,
  mode: ThemeMode,
): Operations {
  // The type parameter ties the name to its value, so that a save function for another type of
  // value doesn't compile.
  const setter =
    <K extends keyof ThemeSettings>(
      name: K,
      save: (value: ThemeSettings[K]) => Promise<void>,
    ): ((value: ThemeSettings[K]) => Promise<void>) =>
    async (value) => {
      try {
        await save(value);
      } catch {
        // The promise resolves even then, so a caller can't tell from it that saving failed.
        return; // already logged; the setting stays as it was
      }
      apply({ [name]: value });
    };

  const setNFTThemeEnabled = setter('nftThemeEnabled', storage.saveNFTThemeEnabled);
  const setNFTBackgroundEnabled = setter(
    'nftBackgroundEnabled',
    storage.saveBackgroundImageEnabled,
  );
  const setSelectedPaletteIndex = setter('selectedPaletteIndex', storage.saveSelectedPaletteIndex);

  return {
    setThemeMode: setter('themeMode', storage.saveThemeMode),
    reloadTheme: () => loadThemeSettings(apply),
    setNFTThemeEnabled,
    setNFTBackgroundEnabled,
    setNFTOverlayIntensity: setter('nftOverlayIntensity', storage.saveOverlayIntensity),
    setSelectedPaletteIndex,

    async setNFTTheme(nftData) {
      try {
        // Nothing is applied until the picture has been read and the record stored, so a failure
        // in either leaves the previous NFT in place.
        apply(await storeNft(nftData, mode));
      } catch (error) {
        console.error('Failed to set NFT theme:', error);
        throw error;
      }
      // The theme is enabled last, so that one that was off doesn't appear with the palette or
      // background option of the previous NFT.
      await setSelectedPaletteIndex(0);
      await setNFTBackgroundEnabled(true);
      await setNFTThemeEnabled(true);
    },
  };
}

async function storeNft(
  nftData: NftThemeData,
  preferredMode: ThemeMode,
): Promise<Partial<ThemeSettings>> {
  if (!nftData.imageUrl) throw new Error('NFT image URL is required');
  // Uses the variant that rejects, as default colours would otherwise be stored as if they came
  // from the picture.
  const colors = await readImageColors(nftData.imageUrl);
  const palettes = generateColorPalettes(colors);
  // The mode at the time of choosing is kept in the record, and the stored theme is built for it
  // from the first palette.
  await storage.saveNFTTheme({
    nftData,
    extractedColors: colors,
    theme: generateThemeFromColors(colors, preferredMode, nftData.imageUrl, palettes[0]!),
    preferredMode,
    palettes,
    selectedPaletteIndex: 0,
    backgroundImageEnabled: true,
  });
  return { nftThemeData: nftData, nftColors: colors, nftPalettes: palettes };
}
