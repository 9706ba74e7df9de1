import { createContext } from 'react';
import { lightTheme, type Theme } from './theme';

/** The user's choice; "system" follows the phone. */
export type ThemeChoice = 'light' | 'dark' | 'system';

/** The NFT whose picture gives the app its colours. */
export interface NftThemeData {
  contractId: number;
  tokenId: string;
  imageUrl: string;
  nftName: string;
}

export interface ColorPalette {
  name: string;
  primary: string;
  secondary: string;
  accent: string;
}

export interface ThemeContextValue {
  theme: Theme;
  themeMode: ThemeChoice;
  isDark: boolean;
  setThemeMode(mode: ThemeChoice): Promise<void>;
  /** Reads every stored theme setting again, for example after a backup was restored. */
  reloadTheme(): Promise<void>;

  nftThemeData: NftThemeData | null;
  nftThemeEnabled: boolean;
  nftBackgroundEnabled: boolean;
  /** Strength of the veil over the background picture, 0 to 1. */
  nftOverlayIntensity: number;
  nftPalettes: ColorPalette[];
  selectedPaletteIndex: number;
  /** Takes the app's colours from this NFT. The only setter here that can fail. */
  setNFTTheme(nft: NftThemeData): Promise<void>;
  setNFTThemeEnabled(enabled: boolean): Promise<void>;
  setNFTBackgroundEnabled(enabled: boolean): Promise<void>;
  setNFTOverlayIntensity(intensity: number): Promise<void>;
  setSelectedPaletteIndex(index: number): Promise<void>;
}

const nothing = async () => {};

/** What readers get where there is no provider, as on the screen shown after a crash. */
export const defaultThemeContext: ThemeContextValue = {
  theme: lightTheme,
  themeMode: 'light',
  isDark: false,
  setThemeMode: nothing,
  reloadTheme: nothing,
  nftThemeData: null,
  nftThemeEnabled: false,
  nftBackgroundEnabled: true,
  nftOverlayIntensity: 0.5,
  nftPalettes: [],
  selectedPaletteIndex: 0,
  setNFTTheme: nothing,
  setNFTThemeEnabled: nothing,
  setNFTBackgroundEnabled: nothing,
  setNFTOverlayIntensity: nothing,
  setSelectedPaletteIndex: nothing,
};

export const ThemeContext = createContext<ThemeContextValue | null>(null);
