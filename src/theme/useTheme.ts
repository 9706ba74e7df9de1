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

/** All rows of a list share their styles: making them costs more than drawing a row. */
const madeStyles = new WeakMap<Theme, WeakMap<object, object>>();

/**
 * The styles that a factory makes of the active theme with `StyleSheet.create`. Define the factory
 * outside the component: styles are made again only when the theme or the factory changes.
 */
export function useThemedStyles<T extends object>(createStyles: (theme: Theme) => T): T {
  const { theme } = useTheme();
  return useMemo(() => stylesOf(theme, createStyles), [theme, createStyles]);
}

function stylesOf<T extends object>(theme: Theme, createStyles: (theme: Theme) => T): T {
  const made = madeStyles.get(theme) ?? new WeakMap();
  madeStyles.set(theme, made);
  try {
    if (!made.has(createStyles)) made.set(createStyles, createStyles(theme));
    return made.get(createStyles) as T;
  } catch (error) {
    console.warn('useThemedStyles: Error creating styles, using empty styles', error);
    return {} as T; // an unstyled screen is better than none
  }
}

export const useThemeColors = (): ThemeColors => useTheme().theme.colors;

export const useThemeSpacing = (): Theme['spacing'] => useTheme().theme.spacing;
