import {
  darkenColor,
  getContrastRatio,
  lightenColor,
  parseHex,
  rgbToHex,
  withAlpha,
} from './colorMath';
import type { Gradient, Theme, ThemeColors } from './theme';

/** The least contrast at which WCAG 2 calls text of normal size readable. */
const READABLE = 4.5;

const inks = ['text', 'textSecondary', 'textMuted', 'placeholder', 'tabIconInactive'] as const;

/** Also written on a wash of themselves: in badges, notes and what is selected. */
const accents = [
  'primary',
  'secondary',
  'success',
  'warning',
  'error',
  'info',
  'tabIconActive',
] as const satisfies (keyof ThemeColors)[];

/** The strongest wash that may stand behind such a text. */
const WASH = 0.1;

/** What is seen of a translucent colour in front of an opaque one. */
export function blend(color: string, background: string): string {
  const [r, g, b, alpha] = (color.match(/^rgba\((.*)\)$/)?.[1] ?? '').split(',').map(Number);
  const behind = parseHex(background);
  if (alpha === undefined || !behind) return color;
  const mix = (front: number, back: number) => Math.round(front * alpha + back * (1 - alpha));
  return rgbToHex([mix(r!, behind[0]), mix(g!, behind[1]), mix(b!, behind[2])]);
}

export const isReadable = (text: string, background: string): boolean =>
  getContrastRatio(blend(text, background), background) >= READABLE;

/** The colour itself where it reads on all backgrounds, else its nearest shade that does. */
export function readableText(
  color: string,
  backgrounds: string[],
  dark: boolean,
  washed: string[] = [],
) {
  const readable = (candidate: string) =>
    backgrounds.every((back) => isReadable(candidate, back)) &&
    washed.every((back) => isReadable(candidate, blend(withAlpha(candidate, WASH), back)));
  if (readable(color)) return color;
  let shade = blend(color, backgrounds[0]!);
  for (let step = 0; step < 50 && !readable(shade); step++) {
    shade = dark ? lightenColor(shade, 0.04) : darkenColor(shade, 0.04);
  }
  return readable(shade) ? shade : dark ? '#FFFFFF' : '#000000';
}

/** The fill itself where the label reads on it, else its nearest shade on which it does. */
function readableFill(fill: string, label: string): string {
  const away = getContrastRatio(label, '#000000') > getContrastRatio(label, '#FFFFFF');
  let shade = fill;
  for (let step = 0; step < 50 && !isReadable(label, shade); step++) {
    shade = away ? darkenColor(shade, 0.04) : lightenColor(shade, 0.04);
  }
  return shade;
}

/**
 * The theme with every colour that text is written in, and every colour that buttons write on,
 * moved as little as needed to be readable. A theme's own colours are chosen for their looks, those
 * of an NFT's picture by chance. `picture` is what shows of one behind the text.
 */
export function withReadableText(theme: Theme, picture: string[] = []): Theme {
  const { colors, gradients } = theme;
  const dark = theme.mode === 'dark';
  const surfaces = [
    colors.background,
    colors.surface,
    colors.card,
    colors.surfaceElevated,
    blend(colors.glassBackground, colors.background),
    blend(colors.surfacePressed, colors.surfaceElevated),
    ...picture,
  ];
  const washed = [colors.background, colors.surfaceElevated];
  const readable = Object.fromEntries([
    ...inks.map((name) => [name, readableText(colors[name], surfaces, dark)]),
    ...accents.map((name) => [name, readableText(colors[name], surfaces, dark, washed)]),
  ]);
  const fill = (stops: Gradient, label: string) =>
    stops.map((color) => readableFill(color, label)) as unknown as Gradient;

  return {
    ...theme,
    colors: {
      ...colors,
      ...readable,
      buttonBackground: readableFill(colors.buttonBackground, colors.buttonText),
    },
    gradients: {
      ...gradients,
      primary: fill(gradients.primary, colors.buttonText),
      danger: fill(gradients.danger, '#FFFFFF'),
    },
  };
}
