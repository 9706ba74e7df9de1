export type Rgb = readonly [red: number, green: number, blue: number];

/** Null unless the colour has the form "#RRGGBB" or "#RGB". */
export function parseHex(color: string | undefined): Rgb | null {
  const digits = color?.replace('#', '') ?? '';
  const full = /^[0-9a-f]{3}$/i.test(digits) ? digits.replace(/./g, '$&$&') : digits;
  if (!/^[0-9a-f]{6}$/i.test(full)) return null;
  const value = parseInt(full, 16);
  return [value >> 16, (value >> 8) & 0xff, value & 0xff];
}

export const rgbToHex = (rgb: Rgb): string =>
  '#' + rgb.map((channel) => channel.toString(16).padStart(2, '0').toUpperCase()).join('');

const mapChannels = (color: string, change: (channel: number) => number): string => {
  const rgb = parseHex(color);
  return rgb ? rgbToHex([change(rgb[0]), change(rgb[1]), change(rgb[2])]) : color;
};

export const lightenColor = (color: string, fraction: number): string =>
  mapChannels(color, (c) => Math.min(255, Math.round(c + (255 - c) * fraction)));

export const darkenColor = (color: string, fraction: number): string =>
  mapChannels(color, (c) => Math.max(0, Math.round(c * (1 - fraction))));

export function hexToRgba(color: string, alpha: number): string {
  const [r, g, b] = parseHex(color) ?? [0, 0, 0];
  return `rgba(${r}, ${g}, ${b}, ${alpha})`;
}

/** Adds an alpha value, unless the colour has one already. */
export const withAlpha = (color: string, alpha: number): string =>
  color.startsWith('rgba') ? color : hexToRgba(color, alpha);

/** Relative luminance as WCAG 2 defines it. */
export function getLuminance(rgb: Rgb): number {
  const [r, g, b] = rgb.map((channel) => {
    const c = channel / 255;
    return c <= 0.03928 ? c / 12.92 : ((c + 0.055) / 1.055) ** 2.4;
  }) as [number, number, number];
  return 0.2126 * r + 0.7152 * g + 0.0722 * b;
}

export function getContrastRatio(a: string, b: string): number {
  const [rgbA, rgbB] = [parseHex(a), parseHex(b)];
  if (!rgbA || !rgbB) return 1;
  const [one, other] = [getLuminance(rgbA), getLuminance(rgbB)];
  return (Math.max(one, other) + 0.05) / (Math.min(one, other) + 0.05);
}

/** Hue in degrees, saturation and lightness in percent. */
export function rgbToHsl(rgb: Rgb): [hue: number, saturation: number, lightness: number] {
  const [r, g, b] = [rgb[0] / 255, rgb[1] / 255, rgb[2] / 255];
  const max = Math.max(r, g, b);
  const min = Math.min(r, g, b);
  const lightness = (max + min) / 2;
  if (max === min) return [0, 0, lightness * 100];

  const d = max - min;
  const saturation = lightness > 0.5 ? d / (2 - max - min) : d / (max + min);
  const sector =
    max === r ? (g - b) / d + (g < b ? 6 : 0) : max === g ? (b - r) / d + 2 : (r - g) / d + 4;
  return [sector * 60, saturation * 100, lightness * 100];
}

/** The full colour of a shade that was darkened or lightened to be readable as text. */
export const withFullColor = (shade: string): string =>
  hslToHex(rgbToHsl(parseHex(shade) ?? [0, 0, 0])[0], 1, 0.5);

/** Hue in degrees, saturation and lightness as fractions. */
export function hslToHex(hue: number, saturation: number, lightness: number): string {
  const c = (1 - Math.abs(2 * lightness - 1)) * saturation;
  const x = c * (1 - Math.abs(((hue / 60) % 2) - 1));
  const m = lightness - c / 2;
  const sectors = [
    [c, x, 0],
    [x, c, 0],
    [0, c, x],
    [0, x, c],
    [x, 0, c],
    [c, 0, x],
  ] as const;
  const [r, g, b] = sectors[Math.floor(hue / 60) % 6]!;
  return rgbToHex([
    Math.round((r + m) * 255),
    Math.round((g + m) * 255),
    Math.round((b + m) * 255),
  ]);
}

/** Moves a hue 70 percent of the way towards another one, in the shorter direction around the colour circle. */
export function lerpHue(from: number, to: number): number {
  const start = from % 360;
  let distance = (to % 360) - start;
  if (Math.abs(distance) > 180) distance += distance > 0 ? -360 : 360;
  return (start + 0.7 * distance + 360) % 360;
}
