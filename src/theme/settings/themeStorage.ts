/*
 * Keeps the theme choices in persistent storage, one function for each read or write. Reads go
 * through `loadOrDefault`, so a storage failure costs the user a setting but never the start of
 * the app; writes go through `saveOrLogError`, which passes the failure on to the caller. The NFT
 * theme is one record, while the enabled flag, palette index, background flag and overlay
 * intensity are stored beside it and outlive it.
 */
import { removeSettings } from '@/platform/storage/setting';
import { DEFAULT_OVERLAY_INTENSITY, type NftThemeRecord, storedTheme } from './storedTheme';

/** Written by an earlier version, and only deleted now. */
const legacySettings = [
  { key: '@zun_wallet_nft_theme_colors' },
  { key: '@zun_wallet_nft_theme_mode' },
];

/**
 * Calls `read` inside the `try` and awaits it there: without the `await`, a rejection would skip
 * the `catch` and reach the caller. The fallback stands for a failed read only; a value that is
 * merely missing is handled by each `read` itself.
 */
async function loadOrDefault<T>(what: string, fallback: T, read: () => Promise<T>): Promise<T> {
  try {
    return await read();
  } catch (error) {
    console.error(`Failed to load ${what}:`, error);
    return fallback;
  }
}

/**
 * Logs and then throws again, so a caller must handle the rejection and can't mistake a failed
 * write for a stored setting.
 */
async function saveOrLogError(failure: string, write: () => Promise<void>): Promise<void> {
  try {
    await write();
  } catch (error) {
    console.error(`Failed to ${failure}:`, error);
    throw error;
  }
}

export const saveThemeMode = (mode: 'light' | 'dark' | 'system') =>
  saveOrLogError('save theme mode', () => storedTheme.themeMode.save(mode));

export const saveNFTTheme = (chosen: Omit<NftThemeRecord, 'timestamp'>) =>
  saveOrLogError('save NFT theme', () => {
    const { nftData, extractedColors, theme, preferredMode, ...choices } = chosen;
    const timestamp = Date.now();
    // `choices` holds the remaining optional fields and is spread last, so a `timestamp` among
    // them would replace the current time. The parameter type leaves it out for that reason.
    const record = { nftData, extractedColors, theme, preferredMode, timestamp, ...choices };
    return storedTheme.nftTheme.save(record);
  });

export const loadNFTTheme = () =>
  loadOrDefault('NFT theme', null, async (): Promise<NftThemeRecord | null> => {
    const record = await storedTheme.nftTheme.load();
    // Undefined means that nothing was stored, which is normal and needs no warning. A stored null
    // goes on to the check below and is cleared as invalid.
    if (record === undefined) return null;
    if (record?.nftData && record.extractedColors && record.theme) return record;
    console.warn('Invalid NFT theme data in storage, clearing it');
    // If clearing fails, its error ends in `loadOrDefault`, and the result is null all the same.
    await clearNFTTheme();
    return null;
  });

export const clearNFTTheme = () =>
  saveOrLogError('clear NFT theme', () =>
    removeSettings([storedTheme.nftTheme, ...legacySettings]),
  );

export const loadNFTThemeEnabled = () =>
  loadOrDefault(
    'NFT theme enabled state',
    false,
    async () => (await storedTheme.nftThemeEnabled.load()) ?? false,
  );

export const saveNFTThemeEnabled = (enabled: boolean) =>
  saveOrLogError('save NFT theme enabled state', () => storedTheme.nftThemeEnabled.save(enabled));

export const loadSelectedPaletteIndex = () =>
  loadOrDefault(
    'selected palette index',
    0,
    async () => (await storedTheme.selectedPaletteIndex.load()) ?? 0,
  );

export const saveSelectedPaletteIndex = (index: number) =>
  saveOrLogError('save selected palette index', () => storedTheme.selectedPaletteIndex.save(index));

/**
 * `missing` applies when no flag is stored, as with a record that carries its own flag. A failed
 * read gives true whatever `missing` says.
 */
export const loadBackgroundImageEnabled = (missing = true) =>
  loadOrDefault(
    'background image enabled state',
    true,
    async () => (await storedTheme.backgroundImageEnabled.load()) ?? missing,
  );

export const saveBackgroundImageEnabled = (enabled: boolean) =>
  saveOrLogError('save background image enabled state', () =>
    storedTheme.backgroundImageEnabled.save(enabled),
  );

export const loadOverlayIntensity = () =>
  loadOrDefault(
    'overlay intensity',
    DEFAULT_OVERLAY_INTENSITY,
    async () => (await storedTheme.overlayIntensity.load()) ?? DEFAULT_OVERLAY_INTENSITY,
  );

export const saveOverlayIntensity = (intensity: number) =>
  saveOrLogError('save overlay intensity', () => storedTheme.overlayIntensity.save(intensity));
