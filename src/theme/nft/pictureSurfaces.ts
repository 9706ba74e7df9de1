import { darkenColor, getContrastRatio, hexToRgba } from '@/theme/colorMath';
import { blend, readableText, withReadableText } from '@/theme/contrast';
import type { GlassStyle, Theme, ThemeMode } from '@/theme/theme';

/**
 * The contrast of black or white text on every surface over a picture. It is higher than texts need, so that grey and
 * coloured ones are readable as well.
 */
const SURFACE_CONTRAST = 11;

/** The translucent colour over the background picture. The user chooses its intensity. */
export const getPictureOverlay = (mode: ThemeMode, intensity: number): string =>
  mode === 'dark'
    ? `rgba(10, 10, 15, ${0.8 * intensity})`
    : `rgba(255, 255, 255, ${0.7 * intensity})`;

/**
 * Makes surfaces over the background picture just opaque enough for texts, whatever the picture shows there: it may be
 * white in dark mode, and black in light mode.
 */
export function withPictureSurfaces(theme: Theme, overlay: string): Theme {
  const dark = theme.mode === 'dark';
  const [text, worst] = dark ? ['#FFFFFF', '#FFFFFF'] : ['#000000', '#000000'];
  const behind = blend(overlay, worst);
  const color = dark ? darkenColor(theme.colors.background, 0.5) : theme.colors.background;
  const isEnough = (alpha: number) =>
    getContrastRatio(blend(hexToRgba(color, alpha), behind), text) >= SURFACE_CONTRAST;
  let alpha = 0.3;
  while (alpha < 0.95 && !isEnough(alpha)) alpha += 0.01;

  const glassBackground = hexToRgba(color, Number(alpha.toFixed(2)));
  const blurred = (look: GlassStyle): GlassStyle => ({
    ...look,
    backgroundColor: hexToRgba(color, withoutTint(alpha, look.blur)),
  });
  const inputBackground = dark ? 'rgba(0, 0, 0, 0.4)' : 'rgba(255, 255, 255, 0.6)';
  const { light, medium, heavy, chromatic } = theme.glass;
  const surface = blend(glassBackground, behind);
  const readable = withReadableText(
    {
      ...theme,
      colors: { ...theme.colors, glassBackground, inputBackground },
      glass: {
        light: blurred(light),
        medium: blurred(medium),
        heavy: blurred(heavy),
        chromatic: blurred(chromatic),
      },
    },
    [surface],
  );
  // The faintest readable shade, as a stronger one would look like typed text. Hints are only seen in fields and on cards
  const field = blend(inputBackground, surface);
  const placeholder = readableText(field, [field], dark);
  return { ...readable, colors: { ...readable.colors, placeholder } };
}

/** A blur also tints what is behind it, so that the surface in front of it can be more transparent. */
function withoutTint(alpha: number, blur: number): number {
  const tint = (0.78 * blur) / 100;
  return Number(Math.max(0, 1 - (1 - alpha) / (1 - tint)).toFixed(2));
}
