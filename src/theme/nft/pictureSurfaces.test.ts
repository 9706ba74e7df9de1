/*
 * Checks the contrast of NFT themes over a background picture, for both modes, several average
 * colours and several overlay intensities. Each case builds a theme, stacks its translucent layers
 * over a picture colour from back to front, and measures texts on the result.
 */
import { getContrastRatio, withAlpha } from '@/theme/colorMath';
import { blend, isReadable } from '@/theme/contrast';
import { generateColorPalettes } from './imageColors';
import { generateThemeFromColors } from './nftPalette';
import { getPictureOverlay, withPictureSurfaces } from './pictureSurfaces';

/** The theme of a picture with this average colour. */
function themeOf(color: string, mode: 'light' | 'dark', intensity: number) {
  // With all colours equal, the choice of palette makes no difference.
  const colors = {
    primary: color,
    secondary: color,
    accent: color,
    background: color,
    dominant: color,
    vibrant: color,
    isDark: false,
  };
  const theme = generateThemeFromColors(colors, mode, 'x', generateColorPalettes(colors)[0]!);
  return withPictureSurfaces(theme, getPictureOverlay(mode, intensity));
}

/**
 * Gives 2 × 5 × 3 = 30 flat triples, one for each test run.
 */
const cases = (['light', 'dark'] as const).flatMap((mode) =>
  ['#FFFFFF', '#000000', '#808080', '#5FC95F', '#FF0033'].flatMap((color) =>
    [0, 0.5, 1].map((intensity) => [mode, color, intensity] as const),
  ),
);

test.each(cases)(
  '%s from %s with an overlay of %d: all texts are readable',
  (mode, color, intensity) => {
    const { colors } = themeOf(color, mode, intensity);
    // Besides the average colour, a spot of the picture may be as extreme as white or black.
    for (const picture of ['#FFFFFF', '#000000', color]) {
      const surface = blend(
        colors.glassBackground,
        blend(getPictureOverlay(mode, intensity), picture),
      );
      // The name and picture are part of the compared array so that a failure shows which
      // combination is unreadable.
      for (const name of ['text', 'textSecondary', 'textMuted'] as const)
        expect([name, picture, isReadable(colors[name], surface)]).toContain(true);
      const field = blend(colors.inputBackground, surface);
      expect([picture, isReadable(colors.placeholder, field)]).toContain(true);
      for (const name of ['primary', 'success', 'warning', 'error'] as const) {
        // Imitates a badge, whose text lies on a faint tint of its own colour.
        const tinted = blend(withAlpha(colors[name], 0.1), surface);
        expect([name, picture, isReadable(colors[name], tinted)]).toContain(true);
      }
    }
  },
);

test.each(cases)(
  '%s from %s with an overlay of %d: a hint differs from typed text',
  (mode, color, intensity) => {
    const { text, placeholder } = themeOf(color, mode, intensity).colors;
    expect(getContrastRatio(text, placeholder)).toBeGreaterThan(2);
  },
);
