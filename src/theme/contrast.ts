import {
  darkenColor,
  getContrastRatio,
  lightenColor,
  parseHex,
  rgbToHex,
  withAlpha,
} from './colorMath';
import type { Gradient, Theme, ThemeColors } from './theme';

/** The minimum contrast of WCAG 2 (level AA) for text of normal size. */
const MIN_CONTRAST = 4.5;

const textColors = [
  'text',
  'textSecondary',
  'textMuted',
  'placeholder',
  'tabIconInactive',
] as const;

/** These are also used for text on a translucent background of the same colour, as in badges. */
const accentColors = [
  'primary',
  'secondary',
  'success',
  'warning',
  'error',
  'info',
  'tabIconActive',
] as const satisfies (keyof ThemeColors)[];

/** The highest opacity of such a background. */
const TINT_ALPHA = 0.1;

/** The resulting colour of a translucent colour in front of an opaque one. */
export function blend(color: string, background: string): string {
  const [r, g, b, alpha] = (color.match(/^rgba\((.*)\)$/)?.[1] ?? '').split(',').map(Number);
  const behind = parseHex(background);
  if (alpha === undefined || !behind) return color;
  const mix = (front: number, back: number) => Math.round(front * alpha + back * (1 - alpha));
  return rgbToHex([mix(r!, behind[0]), mix(g!, behind[1]), mix(b!, behind[2])]);
}

export const isReadable = (text: string, background: string): boolean =>
  getContrastRatio(blend(text, background), background) >= MIN_CONTRAST;

/** The colour itself if it is readable on all backgrounds, otherwise the nearest shade that is. */
export function readableText(
  color: string,
  backgrounds: string[],
  dark: boolean,
  tintedBackgrounds: string[] = [],
) {
  const readable = (candidate: string) =>
    backgrounds.every((back) => isReadable(candidate, back)) &&
    tintedBackgrounds.every((back) =>
      isReadable(candidate, blend(withAlpha(candidate, TINT_ALPHA), back)),
    );
  if (readable(color)) return color;
  let shade = blend(color, backgrounds[0]!);
  for (let step = 0; step < 50 && !readable(shade); step++) {
    shade = dark ? lightenColor(shade, 0.04) : darkenColor(shade, 0.04);
  }
  return readable(shade) ? shade : dark ? '#FFFFFF' : '#000000';
}

/** The fill itself if the label is readable on it, otherwise the nearest shade for which it is. */
function readableFill(fill: string, label: string): string {
  const isLabelLight = getContrastRatio(label, '#000000') > getContrastRatio(label, '#FFFFFF');
  let shade = fill;
  for (let step = 0; step < 50 && !isReadable(label, shade); step++) {
    shade = isLabelLight ? darkenColor(shade, 0.04) : lightenColor(shade, 0.04);
  }
  return shade;
}

/**
 * Adjusts the colours of texts and buttons as little as needed to make all texts readable. `picture` lists the colours
 * that are visible of a background picture.
 */
export function withReadableText(theme: Theme, picture: string[] = []): Theme {
  const { colors, gradients } = theme;
  const dark = theme.mode === 'dark';
  const glass = blend(colors.glassBackground, colors.background);
  const surfaces = [
    colors.background,
    colors.surface,
    colors.card,
    colors.surfaceElevated,
    glass,
    blend('rgba(255, 255, 255, 0.03)', glass), // below the highlight of a card
    blend(colors.surfacePressed, colors.surfaceElevated),
    ...picture,
  ];
  const tintedBackgrounds = [colors.background, colors.surfaceElevated, ...picture];
  const readable = Object.fromEntries([
    ...textColors.map((name) => [name, readableText(colors[name], surfaces, dark)]),
    ...accentColors.map((name) => [
      name,
      readableText(colors[name], surfaces, dark, tintedBackgrounds),
    ]),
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
