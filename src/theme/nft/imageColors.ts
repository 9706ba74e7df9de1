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

const fallbackColors: ExtractedColors = {
  primary: '#007AFF',
  secondary: '#5856D6',
  accent: '#007AFF',
  background: '#F7F8FA',
  dominant: '#007AFF',
  vibrant: '#5856D6',
  isDark: false,
};

/** Fails when the image can't be read. */
export const readImageColors = async (imageUrl: string): Promise<ExtractedColors> =>
  toExtractedColors(await getImageColors(imageUrl));

/** Never fails: colours of our own take the place of those of an image that cannot be read. */
export async function extractColorsFromImage(imageUrl: string): Promise<ExtractedColors> {
  try {
    if (!imageUrl) throw new Error('Image URL is required');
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

export function generateColorPalettes(c: ExtractedColors): ColorPalette[] {
  const accent = c.darkVibrant ?? c.accent;
  const muted = c.muted ?? c.secondary;
  return [
    { name: 'Vibrant', primary: c.vibrant, secondary: c.secondary, accent },
    { name: 'Muted', primary: muted, secondary: c.dominant, accent: c.primary },
    { name: 'Balanced', primary: c.primary, secondary: muted, accent },
  ];
}

/** Any colour text as "#RRGGBB" in upper case; black when it is none. */
export function normalizeColor(color: unknown): string {
  const text = typeof color === 'string' ? color.trim() : '';
  const rgb = /^#?([0-9a-f]{6})$|^#[0-9a-f]{3}$/i.test(text) ? parseHex(text) : null;
  return rgb ? rgbToHex(rgb) : BLACK;
}

function toExtractedColors(result: { platform: string }): ExtractedColors {
  const raw = mapByPlatform(result.platform, result as RawColors);
  const optional = (name: 'muted' | 'darkVibrant' | 'lightVibrant') =>
    raw[name] ? { [name]: normalizeColor(raw[name]) } : {};
  return {
    primary: normalizeColor(raw.primary),
    secondary: normalizeColor(raw.secondary),
    accent: normalizeColor(raw.accent),
    background: normalizeColor(raw.background),
    dominant: normalizeColor(raw.dominant),
    vibrant: normalizeColor(raw.vibrant),
    ...optional('muted'),
    ...optional('darkVibrant'),
    ...optional('lightVibrant'),
    isDark: isDarkColor(raw.background),
  };
}

function mapByPlatform(platform: string, c: RawColors): RawColors {
  switch (platform) {
    case 'android':
    case 'web':
      return {
        dominant: c.dominant,
        vibrant: c.vibrant || c.dominant,
        primary: c.vibrant || c.dominant,
        secondary: c.muted || c.dominant,
        accent: c.darkVibrant || c.vibrant || c.dominant,
        background: c.average || c.dominant,
        muted: c.muted,
        darkVibrant: c.darkVibrant,
        lightVibrant: c.lightVibrant,
      };
    case 'ios':
      return {
        dominant: c.background,
        vibrant: c.detail || c.background,
        primary: c.primary || c.background,
        secondary: c.secondary || c.primary,
        accent: c.detail || c.primary,
        background: c.background,
      };
    default:
      return {};
  }
}

function isDarkColor(color: string | undefined): boolean {
  const rgb = parseHex(color);
  return !rgb || (0.299 * rgb[0] + 0.587 * rgb[1] + 0.114 * rgb[2]) / 255 < 0.5;
}
