/*
 * Tests the path from the raw colours of a picture to a finished theme, and then the contrast of
 * its texts. Only the platform's colour reader is mocked, so extraction, normalization, theme
 * generation and the contrast correction run for real. Each test first sets the mock's answer, as
 * `beforeEach` removes the previous one. The last group runs the same contrast checks on the two
 * built-in themes and on themes generated from difficult colours.
 */
import * as platform from '@/platform/pictures/imageColors';
import { withAlpha } from './colorMath';
import {
  extractColorsFromImage,
  extractColorsWithPalettes,
  normalizeColor,
} from './nft/imageColors';
import { blend, isReadable, withReadableText } from './contrast';
import { generateThemeFromColors } from './nft/nftPalette';
import { darkTheme, lightTheme, type Theme } from './theme';

jest.mock('@/platform/pictures/imageColors');
const getImageColors = jest.mocked(platform.getImageColors) as jest.Mock;

beforeEach(() => {
  getImageColors.mockReset();
  // Silences the errors that the failing pictures log on purpose, and lets a test check that one
  // was logged.
  jest.spyOn(console, 'error').mockImplementation(() => {});
});
afterEach(() => jest.restoreAllMocks());

/**
 * Stubs a picture and extracts its colours in one step. With one argument the average equals the
 * dominant colour, so the brightness follows from that same colour.
 */
const picture = (dominant: string, average = dominant) => {
  getImageColors.mockResolvedValue({ platform: 'android', dominant, average });
  return extractColorsWithPalettes('https://nft.test/1.png');
};

describe('colours of a picture', () => {
  test('the dominant colour replaces all missing ones', async () => {
    getImageColors.mockResolvedValue({ platform: 'android', dominant: ' #abc ' });
    const colors = await extractColorsFromImage('https://nft.test/1.png');
    const c = '#AABBCC';
    expect(colors).toEqual({
      primary: c,
      secondary: c,
      accent: c,
      background: c,
      dominant: c,
      vibrant: c,
      isDark: true, // the raw text is not a valid colour, which counts as dark
    });
  });

  // The two greys lie on either side of the limit: 128 per channel is light, 127 is dark. An empty
  // average counts as dark.
  test.each([
    ['#808080', false],
    ['#7F7F7F', true],
    ['', true],
  ])('average %s is dark: %s', async (average, isDark) => {
    getImageColors.mockResolvedValue({ platform: 'web', average });
    expect((await extractColorsFromImage('x')).isDark).toBe(isDark);
  });

  // The iOS answer has no `dominant` or `average`: `background` serves as the dominant colour, and
  // `detail` as both vibrant and accent.
  test('on iPhones the colours have other names', async () => {
    getImageColors.mockResolvedValue({
      platform: 'ios',
      background: '#111111',
      primary: '#222222',
      secondary: '#333333',
      detail: '#444444',
    });
    expect(await extractColorsFromImage('x')).toMatchObject({
      dominant: '#111111',
      primary: '#222222',
      secondary: '#333333',
      vibrant: '#444444',
      accent: '#444444',
    });
  });

  // A rejected read must not reach the caller. It still gives three complete palettes, so code
  // that takes `palettes[0]` works offline too.
  test('default colours replace those of an unreachable picture', async () => {
    getImageColors.mockRejectedValue(new Error('404'));
    const { palettes } = await extractColorsWithPalettes('https://nft.test/gone.png');
    expect(palettes).toEqual([
      { name: 'Vibrant', primary: '#5856D6', secondary: '#5856D6', accent: '#007AFF' },
      { name: 'Muted', primary: '#5856D6', secondary: '#007AFF', accent: '#007AFF' },
      { name: 'Balanced', primary: '#007AFF', secondary: '#5856D6', accent: '#007AFF' },
    ]);
    expect(console.error).toHaveBeenCalled();
  });

  // Six digits without a hash are accepted. Other notations, eight digits with alpha among them,
  // become black instead of being converted.
  test.each([
    ['0a84ff', '#0A84FF'],
    ['rgb(1, 2, 3)', '#000000'],
    ['#11223344', '#000000'],
    [undefined, '#000000'],
  ])('normalizes %s to %s', (color, expected) => expect(normalizeColor(color)).toBe(expected));
});

describe('theme of a picture', () => {
  // Builds a theme from the default colours by letting the read fail. `palettes[0]` is the
  // "Vibrant" palette, so the primary colour that goes in is #5856D6.
  const fallback = async (mode: 'light' | 'dark') => {
    getImageColors.mockRejectedValue(new Error('404'));
    const { palettes, ...colors } = await extractColorsWithPalettes('x');
    return generateThemeFromColors(colors, mode, undefined, palettes[0]!);
  };

  // `primaryDark` matches 80% of each channel: 88, 86 and 214 become 70, 69 and 171, which is
  // #4645AB. The glow has the channels of the primary colour itself.
  test('light: a readable primary colour stays the same', async () => {
    const { colors, backgroundImageUrl } = await fallback('light');
    expect(colors).toMatchObject({
      background: '#FFFFFF',
      surface: '#FEFEFE',
      card: '#FEFEFF',
      text: '#00060D',
      border: '#DEDFE1',
      primary: '#5856D6',
      primaryDark: '#4645AB',
      buttonText: '#FFFFFF',
      glowPrimary: 'rgba(88, 86, 214, 0.35)',
    });
    expect(backgroundImageUrl).toBeUndefined();
  });

  test('the hue moves from violet to amber in the shorter direction, by way of red', async () => {
    const { warning } = (await fallback('light')).colors;
    // Cuts the two hexadecimal digits at offsets 1, 3 and 5 into red, green and blue. On the
    // longer way round, by blue and green, red would not lead both others by more than 100.
    const [r, g, b] = [1, 3, 5].map((i) => parseInt(warning.slice(i, i + 2), 16));
    expect(r).toBeGreaterThan(g! + 100);
    expect(r).toBeGreaterThan(b! + 100);
  });

  test('dark: the primary colour is lightened until it is readable, and then gets a dark label', async () => {
    const { colors } = await fallback('dark');
    expect(isReadable(colors.primary, colors.tabBackground)).toBe(true);
    // White must fail here: it shows that the primary colour became too light for a white label,
    // so the next check can only pass with another one.
    expect(isReadable('#FFFFFF', colors.primary)).toBe(false);
    expect(isReadable(colors.buttonText, colors.primary)).toBe(true);
  });

  test.each([
    ['light', '#000000'],
    ['dark', '#FFFFFF'],
  ] as const)('%s: an invalid primary colour becomes %s', async (mode, expected) => {
    const { palettes, ...colors } = await picture('#808080');
    // Only the primary colour is broken; the rest of the palette and the picture's colours stay
    // valid.
    const palette = { ...palettes[0]!, primary: 'none' };
    expect(generateThemeFromColors(colors, mode, undefined, palette).colors.primary).toBe(expected);
  });
});

describe('readable text', () => {
  // Holds functions instead of themes, because the table is built before any test runs, when the
  // mock has no answer yet. Six colours in two modes and the two built-in themes make 14 cases.
  const built: [string, () => Promise<Theme> | Theme][] = [
    ['light', () => lightTheme],
    ['dark', () => darkTheme],
  ];
  for (const color of ['#FFF5C0', '#C8F7DC', '#808080', '#5856D6', '#FF0033', '#101820']) {
    for (const mode of ['light', 'dark'] as const) {
      built.push([
        `${mode} from ${color}`,
        async () => {
          const { palettes, ...colors } = await picture(color);
          return generateThemeFromColors(colors, mode, undefined, palettes[0]!);
        },
      ]);
    }
  }

  test.each(built)('%s', async (_, make) => {
    // The checks apply to what `withReadableText` returns, not to the theme that goes in.
    const { colors, gradients } = withReadableText(await make());
    const { background, card, surface, surfaceElevated } = colors;
    const texts = [colors.text, colors.textMuted, colors.placeholder, colors.primary, colors.error];
    for (const back of [background, card, surface, surfaceElevated]) {
      // Compares an array instead of a boolean, so that a failure prints the two colours. The
      // array contains true only if the pair is readable.
      for (const text of texts) expect([text, back, isReadable(text, back)]).toContain(true);
    }
    for (const accent of [colors.primary, colors.success, colors.warning, colors.error]) {
      // A translucent colour has no contrast of its own, so the 10% tint is first blended with the
      // background into the colour that is seen.
      const wash = blend(withAlpha(accent, 0.1), background);
      expect([accent, wash, isReadable(accent, wash)]).toContain(true);
    }
    const glass = blend(colors.glassBackground, background);
    expect(isReadable(colors.textSecondary, glass)).toBe(true);
    // The label lies across the whole gradient and has to be readable on each of its stops.
    for (const fill of [colors.buttonBackground, ...gradients.primary]) {
      expect([colors.buttonText, fill, isReadable(colors.buttonText, fill)]).toContain(true);
    }
  });
});
