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

/**
 * The styles that a factory makes of the active theme with `StyleSheet.create`. Define the factory
 * outside the component: styles are made again only when the theme or the factory changes.
 */
export function useThemedStyles<T extends object>(createStyles: (theme: Theme) => T): T {
  const { theme } = useTheme();
  return useMemo(() => {
    try {
      return createStyles(theme);
    } catch (error) {
      console.warn('useThemedStyles: Error creating styles, using empty styles', error);
      return {} as T; // an unstyled screen is better than none
    }
  }, [theme, createStyles]);
}

export const useThemeColors = (): ThemeColors => useTheme().theme.colors;

export const useThemeSpacing = (): Theme['spacing'] => useTheme().theme.spacing;
