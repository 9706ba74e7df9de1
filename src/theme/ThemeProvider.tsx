import { useCallback, useEffect, useMemo, useState, type ReactNode } from 'react';
import { useColorScheme } from 'react-native';
import { appStorage } from '../platform/appStorage';
import { darkTheme, lightTheme } from './theme';
import { defaultThemeContext, ThemeContext, type ThemeChoice } from './ThemeContext';

const THEME_MODE_KEY = '@zun_wallet_theme_mode';

export function ThemeProvider({ children }: { children: ReactNode }) {
  const [themeMode, chooseMode] = useState<ThemeChoice>('system');
  const systemScheme = useColorScheme();
  const isDark = (themeMode === 'system' ? systemScheme : themeMode) === 'dark';

  const reloadTheme = useCallback(async () => {
    const stored = await appStorage.getItem(THEME_MODE_KEY);
    chooseMode(stored === 'light' || stored === 'dark' ? stored : 'system');
  }, []);
  const setThemeMode = useCallback(async (mode: ThemeChoice) => {
    await appStorage.setItem(THEME_MODE_KEY, mode);
    chooseMode(mode);
  }, []);
  useEffect(() => void reloadTheme(), [reloadTheme]);

  const context = useMemo(
    () => ({
      ...defaultThemeContext,
      theme: isDark ? darkTheme : lightTheme,
      themeMode,
      isDark,
      setThemeMode,
      reloadTheme,
    }),
    [isDark, themeMode, setThemeMode, reloadTheme],
  );
  return <ThemeContext.Provider value={context}>{children}</ThemeContext.Provider>;
}
