/*
 * Turns the colours that the platform reads from a picture into one fixed set of "#RRGGBB" values
 * and derives palettes from it. A raw result is first mapped by its platform field, because
 * Android, web and iOS name their colours differently, and then normalised. Required colours that
 * are missing or malformed become black, while missing optional ones are left out. Callers choose
 * between an entrance that rejects on an unreadable picture and one that falls back to default
 * colours.
 */
import { getImageColors } from '@/platform/pictures/imageColors';
import { parseHex, rgbToHex } from '@/theme/colorMath';

export interface ExtractedColors {
  primary: string;
  secondary: string;
  accent: string;
  background: string;
  dominant: string;
  vibrant: string;
  muted?: string;
  darkVibrant?: string;
  lightVibrant?: string;
  isDark: boolean;
}

export interface ColorPalette {
  name: string;
  primary: string;
  secondary: string;
  accent: string;
}

type RawColors = Partial<Record<string, string>>;

const BLACK = '#000000';

/**
 * The same object is returned after each failure, so callers must copy it before changing
 * anything.
 */
const fallbackColors: ExtractedColors = {
  primary: '#007AFF',
  secondary: '#5856D6',
  accent: '#007AFF',
  background: '#F7F8FA',
  dominant: '#007AFF',
  vibrant: '#5856D6',
  isDark: false,
};

/** Rejects when the image can't be read. */
export const readImageColors = async (imageUrl: string): Promise<ExtractedColors> =>
  toExtractedColors(await getImageColors(imageUrl));

/** Never rejects: returns default colours when the image can't be read. */
export async function extractColorsFromImage(imageUrl: string): Promise<ExtractedColors> {
  try {
    // Thrown inside the try block so that an empty URL ends in the same fallback as an unreadable
    // picture.
    if (!imageUrl) throw new Error('Image URL is required');
    // The await is needed: a promise returned without it would reject outside the try block, and
    // the fallback would be skipped.
    return await readImageColors(imageUrl);
  } catch (error) {
    console.error('Failed to extract colors from image:', error);
    return fallbackColors;
  }
}

export async function extractColorsWithPalettes(
  imageUrl: string,
): Promise<ExtractedColors & { palettes: ColorPalette[] }> {
  const colors = await extractColorsFromImage(imageUrl);
  return { ...colors, palettes: generateColorPalettes(colors) };
}

/**
 * The order matters, because a palette is chosen by its index and a newly set NFT starts with the
 * first one.
 */
export function generateColorPalettes(colors: ExtractedColors): ColorPalette[] {
  const accent = colors.darkVibrant ?? colors.accent;
  const muted = colors.muted ?? colors.secondary;
  return [
    { name: 'Vibrant', primary: colors.vibrant, secondary: colors.secondary, accent },
    { name: 'Muted', primary: muted, secondary: colors.dominant, accent: colors.primary },
    { name: 'Balanced', primary: colors.primary, secondary: muted, accent },
  ];
}

/** Returns "#RRGGBB" in upper case, or black for anything that is not a hexadecimal colour. */
export function normalizeColor(color: unknown): string {
  // Six digits may come without "#", three may not: "336699" is accepted, but "369" becomes black,
  // as do colours with eight digits.
  const text = typeof color === 'string' ? color.trim() : '';
  const rgb = /^#?([0-9a-f]{6})$|^#[0-9a-f]{3}$/i.test(text) ? parseHex(text) : null;
  return rgb ? rgbToHex(rgb) : BLACK;
}

function toExtractedColors(result: { platform: string }): ExtractedColors {
  const rawColors = mapByPlatform(result.platform, result as RawColors);
  // Gives an empty object for a missing colour, so that the key is absent. Black in its place
  // would defeat the ?? fallbacks in generateColorPalettes.
  const optional = (name: 'muted' | 'darkVibrant' | 'lightVibrant') =>
    rawColors[name] ? { [name]: normalizeColor(rawColors[name]) } : {};
  return {
    primary: normalizeColor(rawColors.primary),
    secondary: normalizeColor(rawColors.secondary),
    accent: normalizeColor(rawColors.accent),
    background: normalizeColor(rawColors.background),
    dominant: normalizeColor(rawColors.dominant),
    vibrant: normalizeColor(rawColors.vibrant),
    ...optional('muted'),
    ...optional('darkVibrant'),
    ...optional('lightVibrant'),
    isDark: isDarkColor(rawColors.background),
  };
}

/**
 * The fallbacks use ||, so an empty string is skipped like a missing colour. An Android result
 * with only dominant "#336699" gives that value to all six required colours.
 */
function mapByPlatform(platform: string, colors: RawColors): RawColors {
  switch (platform) {
    case 'android':
    case 'web':
      return {
        dominant: colors.dominant,
        vibrant: colors.vibrant || colors.dominant,
        primary: colors.vibrant || colors.dominant,
        secondary: colors.muted || colors.dominant,
        accent: colors.darkVibrant || colors.vibrant || colors.dominant,
        background: colors.average || colors.dominant,
        muted: colors.muted,
        darkVibrant: colors.darkVibrant,
        lightVibrant: colors.lightVibrant,
      };
    case 'ios':
      return {
        dominant: colors.background,
        vibrant: colors.detail || colors.background,
        primary: colors.primary || colors.background,
        secondary: colors.secondary || colors.primary,
        accent: colors.detail || colors.primary,
        background: colors.background,
      };
    // With nothing mapped, all required colours end up black and isDark is true.
    default:
      return {};
  }
}

/**
 * Weighs the channels by perceived brightness: "#336699" gives (15.2 + 59.9 + 17.4) / 255 = 0.36
 * and is dark. An unreadable colour counts as dark, which agrees with the black that replaces it.
 */
function isDarkColor(color: string | undefined): boolean {
  const rgb = parseHex(color);
  return !rgb || (0.299 * rgb[0] + 0.587 * rgb[1] + 0.114 * rgb[2]) / 255 < 0.5;
}
