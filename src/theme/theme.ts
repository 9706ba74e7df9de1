/*
 * Defines what a theme consists of and supplies the built-in light and dark ones. Both are
 * complete objects of the same type, so a component reads the same names in either mode, and
 * generated NFT themes fit the same shape. Spacing, corners, typography and animation are the same
 * token objects in both; colours, shadows, glass and gradients differ. Treat a theme as immutable:
 * `useThemedStyles` caches styles by the theme object, so a changed property would not reach
 * styles that already exist, whereas a new object would.
 */
import { animation, borderRadius, spacing, typography } from './tokens';

/**
 * The mode actually shown. The choice "system" is not part of it: `resolveThemeMode` settles it
 * first, and gives light for anything but dark.
 */
export type ThemeMode = 'light' | 'dark';

/**
 * `ThemeColors` is a record over these names, so a name added here has to get a value in each
 * theme before the code compiles. Values may be hex or `rgba()`; a translucent one must be blended
 * with what lies behind it before its contrast means anything.
 */
type ColorName =
  | 'primary'
  | 'primaryDark'
  | 'secondary'
  | 'background'
  | 'surface'
  | 'card'
  | 'text'
  | 'textSecondary'
  | 'textMuted'
  | 'placeholder'
  | 'border'
  | 'borderLight'
  | 'success'
  | 'warning'
  | 'error'
  | 'info'
  | 'tabIconActive'
  | 'tabIconInactive'
  | 'tabBackground'
  | 'inputBackground'
  | 'inputBorder'
  | 'buttonBackground'
  | 'buttonText'
  | 'modalBackground'
  | 'overlay'
  | 'shadow'
  | 'glassBackground'
  | 'glassBorder'
  | 'glassHighlight'
  | 'glassShadow'
  | 'glowPrimary'
  | 'glowSuccess'
  | 'glowError'
  | 'surfaceElevated'
  | 'surfacePressed'
  /** What is still empty: in a bar, a switch or a picture that is loading. */
  | 'unfilled';

/**
 * The status bar style stands apart from the record because it is no colour. It names the
 * brightness of the bar's content, so the light theme has `dark-content`.
 */
export type ThemeColors = Record<ColorName, string> & {
  statusBar: 'dark-content' | 'light-content';
};

/**
 * React Native draws the `shadow...` properties on iOS, while `elevation` is the Android
 * counterpart. Set both, or the shadow is lost on one platform.
 */
export interface Shadow {
  shadowColor: string;
  shadowOffset: { width: number; height: number };
  shadowOpacity: number;
  shadowRadius: number;
  elevation: number;
}

export interface GlassStyle {
  blur: number;
  /**
   * Equals the alpha of `backgroundColor` in both built-in themes, such as 0.75 beside `rgba(255,
   * 255, 255, 0.75)`. The types don't tie them together, so change both at once.
   */
  opacity: number;
  tint: 'light' | 'dark' | 'chromatic';
  backgroundColor: string;
  borderColor: string;
  borderWidth: number;
}

export type GlassVariant = 'light' | 'medium' | 'heavy' | 'chromatic';
/**
 * At least two colours, as a gradient needs a start and an end; more may follow, as in `shimmer`,
 * which fades in and out again.
 */
export type Gradient = readonly [string, string, ...string[]];

/** Screens get the active theme with `useTheme`. */
export interface Theme {
  mode: ThemeMode;
  colors: ThemeColors;
  spacing: typeof spacing;
  borderRadius: typeof borderRadius;
  shadows: Record<'sm' | 'md' | 'lg', Shadow>;
  glass: Record<GlassVariant, GlassStyle>;
  /**
   * Shadows in the primary colour instead of black, with little or no offset, so that they
   * surround an element rather than fall below it.
   */
  glowShadows: Record<'sm' | 'md' | 'lg', Shadow>;
  /**
   * In the built-in themes `primary` runs from `colors.primary` to `colors.primaryDark`, `danger`
   * starts at `colors.error` and `background` at `colors.background`. These are repeated literals,
   * so a new colour has to be entered in both places.
   */
  gradients: Record<'primary' | 'danger' | 'glass' | 'background' | 'shimmer', Gradient>;
  typography: typeof typography;
  animation: typeof animation;
  /** The picture behind all screens. Without one, glass surfaces are not blurred. */
  backgroundImageUrl?: string;
}

export const DANGER_GRADIENT_END = '#CC3629';

/**
 * The shadow falls straight down: `shadow('#000000', 8, 0.1, 24, 4)` is moved by 8 with an opacity
 * of 0.1, a radius of 24 and an elevation of 4. Four numbers in a row compile in any order, so
 * mind their positions.
 */
export const shadow = (
  shadowColor: string,
  offset: number,
  shadowOpacity: number,
  shadowRadius: number,
  elevation: number,
): Shadow => ({
  shadowColor,
  shadowOffset: { width: 0, height: offset },
  shadowOpacity,
  shadowRadius,
  elevation,
});

/**
 * The background comes before the border; both are strings, so the compiler would not notice a
 * swap. The border is 1 wide in each variant.
 */
const glass = (
  blur: number,
  opacity: number,
  tint: GlassStyle['tint'],
  backgroundColor: string,
  borderColor: string,
): GlassStyle => ({ blur, opacity, tint, backgroundColor, borderColor, borderWidth: 1 });

/**
 * The text colours are opaque here, so their contrast depends only on the surface. Glass is mostly
 * white, with an alpha of 0.75 to 0.85. The glow colours repeat the channels of their base colour:
 * `rgba(0, 122, 255, 0.35)` is #007AFF.
 */
export const lightTheme: Theme = {
  mode: 'light',
  colors: {
    primary: '#007AFF',
    primaryDark: '#0051D8',
    secondary: '#5856D6',
    background: '#F5F5F7',
    surface: '#FFFFFF',
    card: '#FFFFFF',
    text: '#1D1D1F',
    textSecondary: '#48484A',
    textMuted: '#8E8E93',
    placeholder: '#AEAEB2',
    border: 'rgba(0, 0, 0, 0.08)',
    borderLight: 'rgba(0, 0, 0, 0.04)',
    success: '#30D158',
    warning: '#FF9F0A',
    error: '#FF453A',
    info: '#007AFF',
    statusBar: 'dark-content',
    tabIconActive: '#007AFF',
    tabIconInactive: '#8E8E93',
    tabBackground: 'rgba(255, 255, 255, 0.85)',
    inputBackground: 'rgba(255, 255, 255, 0.5)',
    inputBorder: 'rgba(0, 0, 0, 0.08)',
    buttonBackground: '#007AFF',
    buttonText: '#FFFFFF',
    modalBackground: 'rgba(255, 255, 255, 0.95)',
    overlay: 'rgba(0, 0, 0, 0.4)',
    shadow: '#000000',
    glassBackground: 'rgba(255, 255, 255, 0.55)',
    glassBorder: 'rgba(255, 255, 255, 0.4)',
    glassHighlight: 'rgba(255, 255, 255, 0.7)',
    glassShadow: 'rgba(0, 0, 0, 0.08)',
    glowPrimary: 'rgba(0, 122, 255, 0.35)',
    glowSuccess: 'rgba(48, 209, 88, 0.35)',
    glowError: 'rgba(255, 69, 58, 0.35)',
    surfaceElevated: '#FFFFFF',
    surfacePressed: 'rgba(0, 0, 0, 0.04)',
    unfilled: 'rgba(0, 0, 0, 0.08)',
  },
  spacing,
  borderRadius,
  shadows: {
    sm: shadow('#000000', 2, 0.06, 8, 2),
    md: shadow('#000000', 8, 0.1, 24, 4),
    lg: shadow('#000000', 16, 0.14, 48, 8),
  },
  glass: {
    light: glass(24, 0.75, 'light', 'rgba(255, 255, 255, 0.75)', 'rgba(255, 255, 255, 0.5)'),
    medium: glass(40, 0.8, 'light', 'rgba(255, 255, 255, 0.80)', 'rgba(255, 255, 255, 0.6)'),
    heavy: glass(60, 0.85, 'light', 'rgba(255, 255, 255, 0.85)', 'rgba(255, 255, 255, 0.7)'),
    chromatic: glass(
      40,
      0.75,
      'chromatic',
      'rgba(255, 255, 255, 0.75)',
      'rgba(255, 255, 255, 0.5)',
    ),
  },
  glowShadows: {
    sm: shadow('#007AFF', 0, 0.25, 8, 2),
    md: shadow('#007AFF', 0, 0.35, 16, 4),
    lg: shadow('#007AFF', 4, 0.45, 24, 8),
  },
  gradients: {
    primary: ['#007AFF', '#0051D8'],
    danger: ['#FF453A', DANGER_GRADIENT_END],
    glass: ['rgba(255, 255, 255, 0.2)', 'rgba(255, 255, 255, 0)'],
    background: ['#F5F5F7', '#E8E8ED'],
    shimmer: ['rgba(255, 255, 255, 0)', 'rgba(255, 255, 255, 0.6)', 'rgba(255, 255, 255, 0)'],
  },
  typography,
  animation,
};

/**
 * The weaker texts are white with a lower alpha, so they change with the surface below: 0.48 over
 * the background #0A0A0F gives about #808082, and a lighter result on a card. Glass has an alpha
 * of only 0.18 to 0.28, as more white would make it too bright for white text.
 */
export const darkTheme: Theme = {
  mode: 'dark',
  colors: {
    primary: '#0A84FF',
    primaryDark: '#0066CC',
    secondary: '#5E5CE6',
    background: '#0A0A0F',
    surface: '#141419',
    card: '#1C1C24',
    text: '#FFFFFF',
    textSecondary: 'rgba(255, 255, 255, 0.78)',
    textMuted: 'rgba(255, 255, 255, 0.48)',
    placeholder: 'rgba(255, 255, 255, 0.32)',
    border: 'rgba(255, 255, 255, 0.1)',
    borderLight: 'rgba(255, 255, 255, 0.06)',
    success: '#30D158',
    warning: '#FF9F0A',
    error: '#FF453A',
    info: '#0A84FF',
    statusBar: 'light-content',
    tabIconActive: '#0A84FF',
    tabIconInactive: 'rgba(255, 255, 255, 0.48)',
    tabBackground: 'rgba(20, 20, 25, 0.85)',
    inputBackground: 'rgba(255, 255, 255, 0.06)',
    inputBorder: 'rgba(255, 255, 255, 0.12)',
    buttonBackground: '#0A84FF',
    buttonText: '#FFFFFF',
    modalBackground: 'rgba(28, 28, 36, 0.95)',
    overlay: 'rgba(0, 0, 0, 0.65)',
    shadow: '#000000',
    glassBackground: 'rgba(255, 255, 255, 0.06)',
    glassBorder: 'rgba(255, 255, 255, 0.12)',
    glassHighlight: 'rgba(255, 255, 255, 0.18)',
    glassShadow: 'rgba(0, 0, 0, 0.4)',
    glowPrimary: 'rgba(10, 132, 255, 0.45)',
    glowSuccess: 'rgba(48, 209, 88, 0.45)',
    glowError: 'rgba(255, 69, 58, 0.45)',
    surfaceElevated: '#1E1E26',
    surfacePressed: 'rgba(255, 255, 255, 0.08)',
    unfilled: 'rgba(255, 255, 255, 0.1)',
  },
  spacing,
  borderRadius,
  shadows: {
    sm: shadow('#000000', 4, 0.3, 8, 2),
    md: shadow('#000000', 8, 0.4, 24, 4),
    lg: shadow('#000000', 16, 0.5, 48, 8),
  },
  glass: {
    light: glass(24, 0.18, 'dark', 'rgba(255, 255, 255, 0.18)', 'rgba(255, 255, 255, 0.24)'),
    medium: glass(40, 0.22, 'dark', 'rgba(255, 255, 255, 0.22)', 'rgba(255, 255, 255, 0.28)'),
    heavy: glass(60, 0.28, 'dark', 'rgba(255, 255, 255, 0.28)', 'rgba(255, 255, 255, 0.35)'),
    chromatic: glass(
      40,
      0.2,
      'chromatic',
      'rgba(255, 255, 255, 0.20)',
      'rgba(255, 255, 255, 0.26)',
    ),
  },
  glowShadows: {
    sm: shadow('#0A84FF', 0, 0.35, 12, 2),
    md: shadow('#0A84FF', 0, 0.5, 20, 4),
    lg: shadow('#0A84FF', 4, 0.6, 32, 8),
  },
  gradients: {
    primary: ['#0A84FF', '#0066CC'],
    danger: ['#FF453A', DANGER_GRADIENT_END],
    glass: ['rgba(255, 255, 255, 0.12)', 'rgba(255, 255, 255, 0)'],
    background: ['#0A0A0F', '#12121A'],
    shimmer: ['rgba(255, 255, 255, 0)', 'rgba(255, 255, 255, 0.15)', 'rgba(255, 255, 255, 0)'],
  },
  typography,
  animation,
};
