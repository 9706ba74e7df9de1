import { useEffect, useMemo, useState, type ReactNode } from 'react';
import { useColorScheme } from 'react-native';
import { reuseUnchanged } from '@/utils/reuseUnchanged';
import { activeTheme } from './activeTheme';
import { ThemeContext, type ThemeContextValue } from './ThemeContext';
import {
  baseMode,
  initialThemeSettings,
  loadThemeSettings,
  type ThemeSettings,
} from './settings/themeSettings';
import { themeOperations } from './settings/themeOperations';

/** Holds the user's theme choices and hands the active theme to everything below it. */
export function ThemeProvider({ children }: { children: ReactNode }) {
  const [settings, setSettings] = useState(initialThemeSettings);
  const mode = baseMode(settings.themeMode, useColorScheme());

  // Most start with the settings that are already shown, and a change draws every screen anew
  const apply = useMemo(
    () => (changes: Partial<ThemeSettings>) =>
      setSettings((old) => reuseUnchanged(old, { ...old, ...changes })),
    [],
  );
  useEffect(() => {
    void loadThemeSettings(apply);
  }, [apply]);

  const operations = useMemo(() => themeOperations(apply, mode), [apply, mode]);
  const context = useMemo<ThemeContextValue>(
    () => ({
      ...settings,
      ...operations,
      theme: activeTheme(settings, mode),
      isDark: mode === 'dark',
    }),
    [settings, operations, mode],
  );
  return <ThemeContext.Provider value={context}>{children}</ThemeContext.Provider>;
}
