import { useContext, useMemo } from 'react';
import type { Theme, ThemeColors } from './theme';
import { defaultThemeContext, ThemeContext, type ThemeContextValue } from './ThemeContext';

export function useTheme(): ThemeContextValue {
  const context = useContext(ThemeContext);
  if (!context) {
    console.warn('useTheme: ThemeProvider context not available, returning default theme');
    return defaultThemeContext;
  }
  return context;
}

/** Cached, as all rows of a list share their styles and creating them is slower than rendering a row. */
const styleCache = new WeakMap<Theme, WeakMap<object, object>>();

/** Define `createStyles` outside of the component: a new function would create the styles again on each render. */
export function useThemedStyles<T extends object>(createStyles: (theme: Theme) => T): T {
  const { theme } = useTheme();
  return useMemo(() => getCachedStyles(theme, createStyles), [theme, createStyles]);
}

function getCachedStyles<T extends object>(theme: Theme, createStyles: (theme: Theme) => T): T {
  const themeStyles = styleCache.get(theme) ?? new WeakMap();
  styleCache.set(theme, themeStyles);
  try {
    if (!themeStyles.has(createStyles)) themeStyles.set(createStyles, createStyles(theme));
    return themeStyles.get(createStyles) as T;
  } catch (error) {
    console.warn('useThemedStyles: Error creating styles, using empty styles', error);
    return {} as T; // an unstyled screen is better than a crash
  }
}

export const useThemeColors = (): ThemeColors => useTheme().theme.colors;

export const useThemeSpacing = (): Theme['spacing'] => useTheme().theme.spacing;
