import { useEffect, useMemo, useState, type ReactNode } from 'react';
import { useColorScheme } from 'react-native';
import { useIsNetworkDisabled } from '@/platform/http/offline';
import { reuseUnchanged } from '@/utils/reuseUnchanged';
import { activeTheme } from './activeTheme';
import { ThemeContext, type ThemeContextValue } from './ThemeContext';
import {
  resolveThemeMode,
  initialThemeSettings,
  loadThemeSettings,
  type ThemeSettings,
} from './settings/themeSettings';
import { themeOperations } from './settings/themeOperations';

export function ThemeProvider({ children }: { children: ReactNode }) {
  const [settings, setSettings] = useState(initialThemeSettings);
  const mode = resolveThemeMode(settings.themeMode, useColorScheme());
  const isOffline = useIsNetworkDisabled(); // a signer phone can't load the background picture

  // Loading often brings the same settings again, and a new object would re-render every screen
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
      theme: activeTheme(isOffline ? { ...settings, nftBackgroundEnabled: false } : settings, mode),
      isDark: mode === 'dark',
    }),
    [settings, operations, mode, isOffline],
  );
  return <ThemeContext.Provider value={context}>{children}</ThemeContext.Provider>;
}
