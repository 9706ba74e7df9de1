import { createContext } from 'react';
import { withReadableText } from './contrast';
import { lightTheme, type Theme } from './theme';
import {
  initialThemeSettings,
  type ThemeChoice,
  type ThemeSettings,
} from './settings/themeSettings';
import type { NftThemeData } from './settings/storedTheme';

export interface ThemeContextValue extends Omit<ThemeSettings, 'nftColors'> {
  theme: Theme;
  isDark: boolean;
  setThemeMode(mode: ThemeChoice): Promise<void>;
  /** Reads every stored theme setting again, for example after a backup was restored. */
  reloadTheme(): Promise<void>;
  /** Uses the colours of this NFT's picture. The only operation here that can reject. */
  setNFTTheme(nft: NftThemeData): Promise<void>;
  setNFTThemeEnabled(enabled: boolean): Promise<void>;
  setNFTBackgroundEnabled(enabled: boolean): Promise<void>;
  setNFTOverlayIntensity(intensity: number): Promise<void>;
  setSelectedPaletteIndex(index: number): Promise<void>;
}

const doNothing = async () => {};

let readableLightTheme: Theme | undefined;

/** Used where there is no provider, as on the screen shown after a crash. */
export const defaultThemeContext: ThemeContextValue = {
  ...initialThemeSettings,
  get theme() {
    return (readableLightTheme ??= withReadableText(lightTheme));
  },
  themeMode: 'light',
  isDark: false,
  setThemeMode: doNothing,
  reloadTheme: doNothing,
  setNFTTheme: doNothing,
  setNFTThemeEnabled: doNothing,
  setNFTBackgroundEnabled: doNothing,
  setNFTOverlayIntensity: doNothing,
  setSelectedPaletteIndex: doNothing,
};

export const ThemeContext = createContext<ThemeContextValue | null>(null);
