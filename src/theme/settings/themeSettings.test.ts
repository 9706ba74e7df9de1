/*
 * Tests theme settings from the operations through storage to the theme that results, with only
 * the reading of picture colours mocked. State is a plain object that the operations change
 * through a callback, and a restart is simulated by resetting this object and loading it from
 * storage again. Failures are produced by making storage or picture calls reject, and old or
 * damaged data by writing raw strings under the storage keys.
 */
import { untypedStorage } from '~/tests/support/untypedStorage';
import * as platform from '@/platform/pictures/imageColors';
import { activeTheme } from '@/theme/activeTheme';
import { themeOperations } from './themeOperations';
import { initialThemeSettings, loadThemeSettings, type ThemeSettings } from './themeSettings';
import { storedTheme } from './storedTheme';
import { loadNFTTheme } from './themeStorage';

jest.mock('@/platform/pictures/imageColors');
const nft = { contractId: 7, tokenId: '1', imageUrl: 'https://nft.test/a.png', nftName: 'A' };

let settings: ThemeSettings;
/**
 * Changes the current object in place, as the app's state update would; void drops the result of
 * Object.assign to match the callback's type.
 */
const apply = (changes: Partial<ThemeSettings>) => void Object.assign(settings, changes);
/**
 * The mode "dark" ends up in the stored NFT record, on which the test of the old mode "nft"
 * relies.
 */
const operations = () => themeOperations(apply, 'dark');
/**
 * Starts from a fresh copy of the defaults, so that any other value afterwards must come from
 * storage.
 */
const restart = async () => {
  settings = { ...initialThemeSettings };
  await loadThemeSettings(apply);
  return settings;
};

// Storage outlives a single test, so it is emptied first. The console is silenced because failures
// are logged on purpose in several tests.
beforeEach(async () => {
  await untypedStorage.multiRemove(await untypedStorage.getAllKeys());
  settings = { ...initialThemeSettings };
  jest.spyOn(console, 'error').mockImplementation(() => {});
  jest.spyOn(console, 'warn').mockImplementation(() => {});
  // One dominant colour is enough: the mapping for Android uses it for all required colours.
  jest
    .mocked(platform.getImageColors)
    .mockResolvedValue({ platform: 'android', dominant: '#336699' } as { platform: string });
});
// Also undoes the rejecting storage spies, which would break the tests that follow.
afterEach(() => jest.restoreAllMocks());

test('the first start applies the defaults and stores nothing', async () => {
  expect(await restart()).toEqual(initialThemeSettings);
  // Loading must not write defaults back, or an untouched setting would look like a choice of the
  // user.
  expect(await untypedStorage.getAllKeys()).toEqual([]);
});

test('an NFT theme and its options are restored after a restart', async () => {
  await operations().setNFTTheme(nft);
  expect(activeTheme(settings, 'dark').backgroundImageUrl).toBe(nft.imageUrl);
  // Each option gets a value other than its default, so that a lost one can't go unnoticed.
  await operations().setSelectedPaletteIndex(2);
  await operations().setNFTBackgroundEnabled(false);
  await operations().setNFTOverlayIntensity(0.35);
  await operations().setThemeMode('dark');

  expect(await restart()).toMatchObject({
    themeMode: 'dark',
    nftThemeData: nft,
    nftThemeEnabled: true,
    nftBackgroundEnabled: false,
    nftOverlayIntensity: 0.35,
    selectedPaletteIndex: 2,
  });
  expect(activeTheme(settings, 'dark').backgroundImageUrl).toBeUndefined();

  // Choosing another NFT resets the palette from 2 to 0 and turns the background on again, in
  // storage too.
  await operations().setNFTTheme({ ...nft, tokenId: '2' });
  expect(await restart()).toMatchObject({ selectedPaletteIndex: 0, nftBackgroundEnabled: true });
});

test('a setting that could not be stored is not applied', async () => {
  jest.spyOn(untypedStorage, 'multiSet').mockRejectedValue(new Error('disk full'));
  // The two simple setters resolve in spite of the error, whereas setNFTTheme passes it on. None
  // of them may change the state.
  await operations().setThemeMode('dark');
  await operations().setNFTThemeEnabled(true);
  await expect(operations().setNFTTheme(nft)).rejects.toThrow('disk full');
  expect(settings).toEqual(initialThemeSettings);
});

test('an NFT whose picture cannot be read leaves the theme as it was', async () => {
  await operations().setNFTTheme(nft);
  // Replaces the working mock only after the first NFT is stored, so that there is something to
  // preserve.
  jest.mocked(platform.getImageColors).mockRejectedValue(new Error('Could not parse image.'));
  await expect(operations().setNFTTheme({ ...nft, tokenId: '2' })).rejects.toThrow('parse');
  expect(settings.nftThemeData).toEqual(nft);
  // Checks storage as well as the state in memory, since a record written too early would only
  // show after a restart.
  expect((await restart()).nftThemeData).toEqual(nft);
});

test('an NFT without a picture is refused', async () => {
  await expect(operations().setNFTTheme({ ...nft, imageUrl: '' })).rejects.toThrow(
    'NFT image URL is required',
  );
});

test('the old mode "nft" becomes the mode in which the NFT was chosen', async () => {
  await operations().setNFTTheme(nft);
  // Switched off first, to show that the old mode itself turns the NFT theme on again.
  await operations().setNFTThemeEnabled(false);
  await untypedStorage.setItem(storedTheme.themeMode.key, 'nft');
  expect(await restart()).toMatchObject({ themeMode: 'dark', nftThemeEnabled: true });
  // The replacement is also stored, so the conversion is needed only once.
  expect(await untypedStorage.getItem(storedTheme.themeMode.key)).toBe('dark');

  await untypedStorage.multiSet([
    [storedTheme.themeMode.key, 'nft'],
    [storedTheme.nftTheme.key, ''],
  ]);
  expect(await restart()).toMatchObject({ themeMode: 'system' });
});

describe('damaged settings', () => {
  // Each row holds a key of storedTheme, a raw value and the expected settings. The names on both
  // sides can differ, as with backgroundImageEnabled and nftBackgroundEnabled.
  test.each([
    ['themeMode', 'purple', { themeMode: 'system' }],
    ['selectedPaletteIndex', '', { selectedPaletteIndex: 0 }],
    ['selectedPaletteIndex', 'two', { selectedPaletteIndex: 0 }],
    ['backgroundImageEnabled', 'yes', { nftBackgroundEnabled: true }], // only read with an NFT theme
    ['overlayIntensity', 'strong', { nftOverlayIntensity: 0.5 }],
  ] as const)('%s "%s"', async (key, value, expected) => {
    await untypedStorage.setItem(storedTheme[key].key, value);
    expect(await restart()).toMatchObject(expected);
  });

  test('a record with invalid JSON is kept, an incomplete one is deleted', async () => {
    // The text breaks off in the middle of an object, so it can't be parsed; it must stay in
    // storage unchanged.
    await untypedStorage.setItem(storedTheme.nftTheme.key, '{"nftData":');
    expect(await loadNFTTheme()).toBeNull();
    expect(await untypedStorage.getItem(storedTheme.nftTheme.key)).toBe('{"nftData":');

    // Valid JSON, but without the extractedColors and theme objects that validateRecord requires.
    // The empty key list at the end shows that the leftover colours key is removed along with the
    // record.
    await untypedStorage.setItem(storedTheme.nftTheme.key, JSON.stringify({ nftData: nft }));
    await untypedStorage.setItem('@zun_wallet_nft_theme_colors', 'old');
    expect(await loadNFTTheme()).toBeNull();
    expect(await untypedStorage.getAllKeys()).toEqual([]);
  });

  test('a record with invalid colours still results in a valid theme', async () => {
    // "constructor" is an inherited property of arrays, so using it unchecked as an index would
    // yield a function instead of undefined.
    const choices = { palettes: [{}], selectedPaletteIndex: 'constructor' };
    const record = { nftData: nft, extractedColors: { dominant: 5 }, theme: {}, ...choices };
    await untypedStorage.setItem(storedTheme.nftTheme.key, JSON.stringify(record));
    await untypedStorage.setItem(storedTheme.nftThemeEnabled.key, 'true');
    const { colors } = activeTheme(await restart(), 'light');
    // The last alternative admits statusBar, which holds the name of a style and not a colour.
    for (const color of Object.values(colors)) expect(color).toMatch(/^#\w{6}$|^rgba\(|-content$/);
  });

  test('palettes that an earlier version did not store are generated from the picture', async () => {
    // Missing palettes count as an empty list in validateRecord, so such a record is still
    // accepted.
    const record = { nftData: nft, extractedColors: { dominant: '#336699' }, theme: {} };
    await untypedStorage.setItem(storedTheme.nftTheme.key, JSON.stringify(record));
    expect((await restart()).nftPalettes).toHaveLength(3);
  });

  test('the defaults apply when the store cannot be read', async () => {
    // Loading must resolve despite the error, otherwise the app would have no theme settings to
    // start with.
    jest.spyOn(untypedStorage, 'multiGet').mockRejectedValue(new Error('broken'));
    expect(await restart()).toEqual(initialThemeSettings);
  });
});
