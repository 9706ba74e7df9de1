/*
 * Builds a complete theme from the colours of a picture and one of its palettes. Backgrounds and
 * borders are shades of the picture's background colour, texts are shades of its dominant colour,
 * and accents come from the palette's primary colour. That primary colour is first made readable
 * on the tab bar; the button, glow and semantic colours are then derived from the adjusted value.
 * Whatever does not depend on the picture, such as spacing and typography, is taken over from the
 * built-in theme of the same mode.
 */
import {
  darkenColor,
  getContrastRatio,
  hexToRgba,
  hslToHex,
  lerpHue,
  lightenColor,
  parseHex,
  rgbToHsl,
} from '@/theme/colorMath';
import { isReadable } from '@/theme/contrast';
import type { ColorPalette, ExtractedColors } from './imageColors';
import {
  DANGER_GRADIENT_END,
  darkTheme,
  lightTheme,
  shadow,
  type Theme,
  type ThemeMode,
} from '@/theme/theme';

/**
 * Hues in degrees. The keys also define which kinds generateSemanticColor accepts.
 */
const semanticHues = { success: 120, warning: 40, error: 0 };

/** The primary colour with its hue moved towards green, amber or red. */
export function generateSemanticColor(
  primary: string,
  kind: keyof typeof semanticHues,
  dark: boolean,
): string {
  // An unreadable primary colour is treated as black. Black and greys have saturation 0, which
  // stays 0 when multiplied, so all three kinds then result in the same grey.
  const [hue, saturation] = rgbToHsl(parseHex(primary) ?? [0, 0, 0]);
  // Saturation is raised by a fifth and capped: 50 becomes 0.6, and 90 would be 108 but becomes 1.
  // The lightness of the primary colour is ignored in favour of a fixed one for each mode.
  return hslToHex(
    lerpHue(hue, semanticHues[kind]),
    Math.min(100, saturation * 1.2) / 100,
    dark ? 0.5 : 0.55,
  );
}

/** Lightens or darkens the colour until it is readable on the background. */
export function ensureInteractiveContrast(
  color: string,
  background: string,
  dark: boolean,
): string {
  // Reads the parameter that the loop reassigns, so each call measures the current shade. Nothing
  // is blended here, so both colours should be opaque.
  const readable = () => getContrastRatio(color, background) >= 4.5;
  // Each step starts from the previous shade, so the first one that passes is the closest to the
  // original among those tried. The limit ends the loop for colours that never get there.
  for (let step = 0; step < 20 && !readable(); step++) {
    color = dark ? lightenColor(color, 0.1) : darkenColor(color, 0.1);
  }
  // Checked once more because the loop may have ended at its limit. White or black is returned
  // unmeasured, which relies on the background being dark in dark mode and light in light mode.
  return readable() ? color : dark ? '#FFFFFF' : '#000000';
}

export function generateThemeFromColors(
  extracted: ExtractedColors,
  mode: ThemeMode,
  backgroundImageUrl: string | undefined,
  palette: ColorPalette,
): Theme {
  const dark = mode === 'dark';
  const builtIn = dark ? darkTheme : lightTheme;
  // The dominant colour steps in only when the background colour is empty.
  const base = extracted.background || extracted.dominant;
  // Moves a colour towards the background end of the mode. Only one fraction applies: shade(base,
  // 0.8, 0.95) darkens by 0.8 in dark mode and lightens by 0.95 in light mode.
  const shade = (color: string, darkened: number, lightened: number) =>
    dark ? darkenColor(color, darkened) : lightenColor(color, lightened);
  // Moves the opposite way to shade, so that texts stand out from the surfaces. A larger fraction
  // gives a stronger text: 0.95 for normal, 0.7 for secondary and 0.5 for muted text.
  const textShade = (fraction: number) =>
    dark ? lightenColor(extracted.dominant, fraction) : darkenColor(extracted.dominant, fraction);

  // In dark mode the fractions fall from background to card, so that cards are the lightest of the
  // three. In light mode the background is the lightest and the surface the darkest.
  const background = shade(base, 0.8, 0.95);
  const surface = shade(base, 0.7, 0.85);
  const card = shade(base, 0.6, 0.9);
  const tabBackground = dark ? surface : card;

  // Must come before the colours derived from it, which would otherwise follow the unadjusted
  // palette. The contrast is ensured against the tab bar only; withReadableText deals with the
  // other surfaces.
  const primary = ensureInteractiveContrast(palette.primary, tabBackground, dark);
  const primaryDark = darkenColor(primary, 0.2);
  const success = generateSemanticColor(primary, 'success', dark);
  const error = generateSemanticColor(primary, 'error', dark);
  const textMuted = textShade(0.5);
  const border = dark ? lightenColor(base, 0.2) : darkenColor(base, 0.1);
  const glow = (color: string) => hexToRgba(color, dark ? 0.45 : 0.35);

  // Spacing, typography and other built-in parts are shared by reference, so changing them here
  // would change the built-in theme too. The key backgroundImageUrl is absent when there is no
  // URL.
  return {
    mode,
    colors: {
      primary,
      primaryDark,
      secondary: palette.secondary,
      background,
      surface,
      card,
      text: textShade(0.95),
      textSecondary: textShade(0.7),
      textMuted,
      placeholder: textMuted,
      border,
      borderLight: dark ? lightenColor(base, 0.1) : darkenColor(base, 0.05),
      success,
      warning: generateSemanticColor(primary, 'warning', dark),
      error,
      info: primary,
      statusBar: builtIn.colors.statusBar,
      tabIconActive: primary,
      tabIconInactive: textMuted,
      tabBackground,
      inputBackground: dark ? 'rgba(255, 255, 255, 0.08)' : 'rgba(255, 255, 255, 0.5)',
      inputBorder: border,
      buttonBackground: primary,
      // In dark mode the primary colour may be too light for a white label
      buttonText: isReadable('#FFFFFF', primary) ? '#FFFFFF' : dark ? background : textShade(0.95),
      modalBackground: tabBackground,
      overlay: dark ? 'rgba(0, 0, 0, 0.6)' : 'rgba(0, 0, 0, 0.4)',
      shadow: '#000000',
      glassBackground: dark ? 'rgba(255, 255, 255, 0.20)' : 'rgba(255, 255, 255, 0.55)',
      glassBorder: dark ? 'rgba(255, 255, 255, 0.26)' : 'rgba(255, 255, 255, 0.4)',
      glassHighlight: dark ? 'rgba(255, 255, 255, 0.30)' : 'rgba(255, 255, 255, 0.7)',
      glassShadow: dark ? 'rgba(0, 0, 0, 0.4)' : 'rgba(0, 0, 0, 0.1)',
      glowPrimary: glow(primary),
      glowSuccess: glow(success),
      glowError: glow(error),
      surfaceElevated: dark ? lightenColor(surface, 0.05) : surface,
      surfacePressed: builtIn.colors.surfacePressed,
      unfilled: builtIn.colors.unfilled, // a strong colour would look filled
    },
    spacing: builtIn.spacing,
    borderRadius: builtIn.borderRadius,
    typography: builtIn.typography,
    animation: builtIn.animation,
    shadows: { ...builtIn.shadows, sm: shadow('#000000', 2, dark ? 0.3 : 0.06, 8, 2) },
    glass: {
      ...builtIn.glass,
      chromatic: {
        ...builtIn.glass.chromatic,
        backgroundColor: hexToRgba(primary, dark ? 0.2 : 0.15),
        borderColor: hexToRgba(primary, 0.3),
      },
    },
    glowShadows: {
      sm: shadow(primary, 0, dark ? 0.35 : 0.25, 8, 2),
      md: shadow(primary, 0, dark ? 0.45 : 0.35, 16, 4),
      lg: shadow(primary, 4, dark ? 0.55 : 0.45, 24, 8),
    },
    gradients: {
      primary: [primary, primaryDark],
      danger: [error, DANGER_GRADIENT_END],
      glass: dark
        ? ['rgba(255, 255, 255, 0.1)', 'rgba(255, 255, 255, 0)']
        : builtIn.gradients.glass,
      background: [
        background,
        dark ? darkenColor(background, 0.1) : lightenColor(background, 0.05),
      ],
      shimmer: builtIn.gradients.shimmer,
    },
    ...(backgroundImageUrl ? { backgroundImageUrl } : {}),
  };
}
