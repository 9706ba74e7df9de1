import type { IconName } from '@/components/ui/Icon';
import { OptionRow } from '@/components/ui/rows/OptionRow';
import { PageSheet } from '@/components/ui/overlays/PageSheet';
import { SheetSection } from '@/components/ui/overlays/SheetSection';
import type { ThemeChoice } from '@/theme/settings/themeSettings';
import { useTheme } from '@/theme/useTheme';
import { NftThemeSection } from './NftThemeSection';

interface ThemeSwitcherProps {
  visible: boolean;
  onClose: () => void;
  currentTheme: ThemeChoice;
  onThemeSelect: (theme: ThemeChoice) => void;
  onNFTThemeSelect: () => void;
}

const themes: { value: ThemeChoice; label: string; icon: IconName }[] = [
  { value: 'light', label: 'Light', icon: 'sunny-outline' },
  { value: 'dark', label: 'Dark', icon: 'moon-outline' },
  { value: 'system', label: 'System Default', icon: 'phone-portrait-outline' },
];

/** The name of the current theme. */
export function useThemeLabel(): string {
  const { themeMode, nftThemeEnabled, nftThemeData } = useTheme();
  const base = themes.find(({ value }) => value === themeMode)!.label;
  return nftThemeEnabled && nftThemeData
    ? `${base} \u2022 ${nftThemeData.nftName || 'NFT Theme'}`
    : base;
}

/** Stays open after a selection, so that the user can see the theme and select another one. */
export function ThemeSwitcher({
  visible,
  onClose,
  currentTheme,
  onThemeSelect,
  onNFTThemeSelect,
}: ThemeSwitcherProps) {
  return (
    <PageSheet isVisible={visible} onClose={onClose} title="Theme">
      <SheetSection title="Base Theme">
        {themes.map(({ value, ...option }) => (
          <OptionRow
            key={value}
            {...option}
            isSelected={value === currentTheme}
            onPress={() => onThemeSelect(value)}
          />
        ))}
      </SheetSection>
      <NftThemeSection onSelect={onNFTThemeSelect} />
    </PageSheet>
  );
}
